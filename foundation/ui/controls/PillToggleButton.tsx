import { Button, type ButtonProps } from '@mantine/core';
import type { ComponentProps } from 'react';
import { useIsNarrow } from '~/foundation/ui/screen';
import styles from './PillToggleButton.module.css';
import { useButtonColors } from './useButtonColors';

interface PillToggleButtonProps extends ButtonProps, Omit<ComponentProps<'button'>, keyof ButtonProps> {
  /** Set for the chosen button only. Every text has the same effect. */
  variant?: string;
}

/** One of several buttons in a row, of which one is chosen. The chosen one has a `variant`. */
export function PillToggleButton({ variant, ...others }: PillToggleButtonProps) {
  const isNarrow = useIsNarrow();
  const vars = useButtonColors({ bg: variant ? 'var(--brandMainLight)' : 'transparent', color: 'var(--blackToWhite)' });
  return (
    <Button
      size={isNarrow ? 'sm' : 'xs'}
      radius={10}
      aria-pressed={Boolean(variant)}
      {...others}
      className={styles.chip}
      vars={vars}
    />
  );
}
