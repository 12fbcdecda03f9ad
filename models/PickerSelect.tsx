/*
 * A drop-down list for one value out of several, built on Mantine's menu. The caller owns the
 * value: a click only calls `onChange`, and the button shows the new option once the caller passes
 * it back as `value`.
 */
import { Menu } from '@mantine/core';
import type { ReactNode } from 'react';
import { ChevronDownIcon } from '~/foundation/ui/icons/ChevronDownIcon';
import styles from './PickerSelect.module.css';

export interface PickerOption<Value extends string> {
  /**
   * Must be unique among the options, because it is the React key and finds the chosen option.
   */
  value: Value;
  label: string;
  icon?: ReactNode;
  /** For a label that only its icon tells from another one. */
  spokenLabel?: string;
}

interface PickerSelectProps<Value extends string> {
  /** What is chosen here, where the options don't say it themselves. */
  label?: string;
  options: PickerOption<Value>[];
  value: Value;
  onChange: (value: Value) => void;
  /** Icons stand before their labels or after them. */
  iconsAt?: 'start' | 'end';
}

export function PickerSelect<Value extends string>(props: PickerSelectProps<Value>) {
  const { label, options, value, onChange, iconsAt = 'start' } = props;
  // Undefined if no option has this value. The button then shows only the chevron, no item is
  // marked as chosen, and the menu keeps its own placeholder for the first focus.
  const chosen = options.find((option) => option.value === value);
  // With the label 'Sort' and the chosen option 'Name', the button is read out as 'Sort: Name',
  // and the option's `spokenLabel` is used only inside the menu. Without both, this is undefined,
  // so the visible text names the button.
  const spokenLabel = label ? `${label}: ${chosen?.label ?? ''}` : chosen?.spokenLabel;
  return (
    <Menu
      position="bottom-end"
      width="target"
      offset={4}
      transitionProps={{ duration: 100 }}
      // The chosen option takes the focus itself.
      withInitialFocusPlaceholder={!chosen}
      classNames={styles}
    >
      <Menu.Target>
        <button type="button" className={styles.trigger} aria-label={spokenLabel}>
          {iconsAt === 'start' && chosen?.icon}
          <span className={styles.label}>{chosen?.label}</span>
          {iconsAt === 'end' && chosen?.icon}
          <ChevronDownIcon size={18} className={styles.chevron} />
        </button>
      </Menu.Target>
      <Menu.Dropdown className="custom-scrollbar">
        {options.map((option) => (
          <Menu.Item
            key={option.value}
            aria-label={option.spokenLabel}
            data-chosen={option === chosen || undefined}
            data-autofocus={option === chosen || undefined}
            leftSection={iconsAt === 'start' && option.icon}
            rightSection={iconsAt === 'end' && option.icon}
            onClick={() => onChange(option.value)}
          >
            {option.label}
          </Menu.Item>
        ))}
      </Menu.Dropdown>
    </Menu>
  );
}
