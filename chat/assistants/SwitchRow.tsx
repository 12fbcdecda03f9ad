/*
 * Draws one setting as a switch that keeps no state: a flip only reports the wanted value through
 * `onChange`, and the switch moves once the parent passes that value back as `isOn`.
 */
import { Switch } from '@mantine/core';
import styles from './AssistantEditor.module.css';
import { Hint } from './Hint';

interface SwitchRowProps {
  label: string;
  hint: string;
  testId: string;
  isOn: boolean;
  onChange: (isOn: boolean) => void;
  /**
   * If this is left out, the switch can be used.
   */
  isDisabled?: boolean;
}

/** Shows a switch with its label, and an icon that explains the setting. */
export const SwitchRow = ({ label, hint, testId, isOn, onChange, isDisabled }: SwitchRowProps) => (
  <div className={styles.row}>
    <Hint of={label}>{hint}</Hint>
    <Switch
      className={styles.switch}
      classNames={{ body: styles.switchBody }}
      labelPosition="left"
      color="var(--brand500)"
      label={label}
      checked={isOn}
      disabled={isDisabled}
      data-test-id={testId}
      onChange={({ currentTarget }) => onChange(currentTarget.checked)}
    />
  </div>
);
