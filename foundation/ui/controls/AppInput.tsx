import { Input, type InputProps } from '@mantine/core';
import type { ComponentProps } from 'react';
import styles from './AppInput.module.css';

export type AppInputProps = InputProps & Omit<ComponentProps<'input'>, keyof InputProps>;

export function AppInput(props: AppInputProps) {
  return <Input radius={8} {...props} classNames={{ input: styles.input, ...props.classNames }} />;
}
