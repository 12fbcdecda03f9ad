import { type ReactNode, useId } from 'react';
import type { UserSettings } from '~/foundation/api/types';
import styles from './SettingRow.module.css';
import { saveSettingAndToast, useSetting } from './userSettings';

interface SettingRowProps {
  title: string;
  help?: ReactNode;
  children: ReactNode;
}

/** One setting: its name, an explanation, and the control that changes it. */
export function SettingRow({ title, help, children }: SettingRowProps) {
  return (
    <section className={styles.row}>
      <h3>{title}</h3>
      {help && <p>{help}</p>}
      {children}
    </section>
  );
}

interface SwitchRowProps {
  title: string;
  help: string;
  isOn: boolean;
  onChange: (isOn: boolean) => void;
  isDisabled?: boolean;
  /** The element id of the switch. */
  id?: string;
  testId?: string;
}

/** A switch with its name and an explanation. */
export function SwitchRow({ title, help, isOn, onChange, isDisabled, id: givenId, testId }: SwitchRowProps) {
  const generatedId = useId();
  const id = givenId ?? generatedId;
  return (
    <div className={styles.switch}>
      <label htmlFor={id}>{title}</label>
      <input
        id={id}
        type="checkbox"
        role="switch"
        checked={isOn}
        aria-checked={isOn}
        disabled={isDisabled}
        aria-describedby={`${id}-help`}
        data-test-id={testId}
        onChange={({ currentTarget }) => onChange(currentTarget.checked)}
      />
      <p id={`${id}-help`}>{help}</p>
    </div>
  );
}

type SwitchKey = {
  [Key in keyof UserSettings]-?: NonNullable<UserSettings[Key]> extends boolean ? Key : never;
}[keyof UserSettings];

interface SettingSwitchProps {
  name: SwitchKey;
  title: string;
  help: string;
  id?: string;
  testId?: string;
}

/** A switch that reads and saves one of the user's settings itself. */
export function SettingSwitch({ name, ...texts }: SettingSwitchProps) {
  return <SwitchRow {...texts} isOn={useSetting(name) === true} onChange={(isOn) => saveSettingAndToast(name, isOn)} />;
}
