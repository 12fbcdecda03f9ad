/*
 * Draws one setting as a checkbox without state of its own: a click only reports the wanted value,
 * and the tick changes once the parent passes it back as `isOn`.
 */
import { Checkbox } from '@mantine/core';
import type { ReactNode } from 'react';
import styles from './AssistantEditor.module.css';

interface CheckboxRowProps {
  label: string;
  /**
   * A node rather than a text, so the caller chooses between a tooltip and a bare sign.
   */
  hint: ReactNode;
  testId: string;
  isOn: boolean;
  onChange: (isOn: boolean) => void;
  isDisabled?: boolean;
}

/** Shows a checkbox after its label, and before both an icon that explains the setting. */
export const CheckboxRow = ({ label, hint, testId, isOn, onChange, isDisabled }: CheckboxRowProps) => (
  <div className={styles.row}>
    {hint}
    <Checkbox
      className={styles.checkbox}
      classNames={{ body: styles.checkboxBody }}
      labelPosition="left"
      label={label}
      checked={isOn}
      disabled={isDisabled}
      data-test-id={testId}
      onChange={({ currentTarget }) => onChange(currentTarget.checked)}
    />
  </div>
);
