/*
 * Draws an icon, a title and a text from its props, and keeps no state.
 */
import type { ComponentType } from 'react';
import type { IconProps } from '~/foundation/ui/icons/LineIcon';
import styles from './EmptyState.module.css';

interface EmptyStateProps {
  /**
   * A component and not an element, because the size and colour are set here.
   */
  Icon: ComponentType<IconProps>;
  title: string;
  text: string;
}

/** Shown in place of a table without rows. */
export const EmptyState = ({ Icon, title, text }: EmptyStateProps) => (
  <div className={styles.empty}>
    <Icon size="48px" color="var(--brand500)" />
    <b>{title}</b>
    <p>{text}</p>
  </div>
);
