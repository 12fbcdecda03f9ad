/*
 * Renders a toggle button whose arrow and `aria-expanded` both follow `isOpen`; the state itself
 * belongs to the caller.
 */
import { UnstyledButton, type UnstyledButtonProps } from '@mantine/core';
import type { ComponentProps } from 'react';
import { ChevronDownIcon } from '../icons/ChevronDownIcon';
import { ChevronUpIcon } from '../icons/ChevronUpIcon';
import styles from './AccordionToggleButton.module.css';

type AccordionToggleButtonProps = UnstyledButtonProps & ComponentProps<'button'> & { isOpen: boolean };

/** A button with an arrow that opens and closes the section below it. */
export function AccordionToggleButton({ children, isOpen, ...others }: AccordionToggleButtonProps) {
  const Chevron = isOpen ? ChevronUpIcon : ChevronDownIcon;
  // The order of the props matters: callers can override `aria-expanded`, but not `classNames`,
  // which comes after the spread.
  return (
    <UnstyledButton aria-expanded={isOpen} {...others} classNames={styles}>
      {children}
      <Chevron size="24px" className={styles.chevron} />
    </UnstyledButton>
  );
}
