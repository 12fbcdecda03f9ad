import { Input, type InputProps } from '@mantine/core';
import type { ComponentProps, InputEvent, WheelEvent } from 'react';
import { toAsciiDigits } from '~/foundation/format/asciiDigits';
import styles from './AppInput.module.css';

export type AppInputProps = InputProps & Omit<ComponentProps<'input'>, keyof InputProps>;

/**
 * Inserts ASCII digits when the user types digits of another script, such as Arabic. In a number field, browsers would
 * drop those digits before any 'change' event.
 */
function takeDigits(event: InputEvent<HTMLInputElement>): void {
  const { data } = event;
  if (event.currentTarget.type !== 'number' || toAsciiDigits(data) === data) return;
  event.preventDefault();
  document.execCommand('insertText', false, toAsciiDigits(data));
}

/**
 * Keeps the mouse wheel from changing the number in a focused field. The field is read-only for a moment, so the
 * browser scrolls the page instead.
 */
function keepNumber({ currentTarget: field }: WheelEvent<HTMLInputElement>): void {
  if (field.type !== 'number' || field.readOnly) return;
  field.readOnly = true;
  setTimeout(() => {
    field.readOnly = false;
  });
}

/** The standard text field with one line. */
export function AppInput(props: AppInputProps) {
  return (
    <Input
      radius={8}
      onBeforeInput={takeDigits}
      onWheel={keepNumber}
      // Ends the moment in which `keepNumber` keeps the field read-only. Otherwise the typed digit would be lost.
      onKeyDownCapture={({ currentTarget }) => {
        currentTarget.readOnly = Boolean(props.readOnly);
      }}
      {...props}
      classNames={{ input: styles.input, ...props.classNames }}
    />
  );
}
