import { Input, type InputProps } from '@mantine/core';
import type { ComponentProps, InputEvent, WheelEvent } from 'react';
import { toAsciiDigits } from '~/foundation/format/asciiDigits';
import styles from './AppInput.module.css';

export type AppInputProps = InputProps & Omit<ComponentProps<'input'>, keyof InputProps>;

/** From a field for numbers browsers leave out the digits of other scripts, before any change is heard of. */
function takeDigits(event: InputEvent<HTMLInputElement>): void {
  const { data } = event;
  if (event.currentTarget.type !== 'number' || toAsciiDigits(data) === data) return;
  event.preventDefault();
  document.execCommand('insertText', false, toAsciiDigits(data));
}

/** Over a number that has the focus the wheel would change it. Browsers leave alone what can't be written in, and scroll. */
function keepNumber({ currentTarget: field }: WheelEvent<HTMLInputElement>): void {
  if (field.type !== 'number' || field.readOnly) return;
  field.readOnly = true;
  setTimeout(() => {
    field.readOnly = false;
  });
}

export function AppInput(props: AppInputProps) {
  return (
    <Input
      radius={8}
      onBeforeInput={takeDigits}
      onWheel={keepNumber}
      // A digit may be typed before that has ended.
      onKeyDownCapture={({ currentTarget }) => {
        currentTarget.readOnly = Boolean(props.readOnly);
      }}
      {...props}
      classNames={{ input: styles.input, ...props.classNames }}
    />
  );
}
