import { Input, type InputProps } from '@mantine/core';
import type { ComponentProps, InputEvent } from 'react';
import { plainDigits } from '~/foundation/format/plainDigits';
import styles from './AppInput.module.css';

export type AppInputProps = InputProps & Omit<ComponentProps<'input'>, keyof InputProps>;

/** From a field for numbers browsers leave out the digits of other scripts, before any change is heard of. */
function takeDigits(event: InputEvent<HTMLInputElement>): void {
  const { data } = event;
  if (event.currentTarget.type !== 'number' || plainDigits(data) === data) return;
  event.preventDefault();
  document.execCommand('insertText', false, plainDigits(data));
}

export function AppInput(props: AppInputProps) {
  return (
    <Input radius={8} onBeforeInput={takeDigits} {...props} classNames={{ input: styles.input, ...props.classNames }} />
  );
}
