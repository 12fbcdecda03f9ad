import type { ReactNode } from 'react';
import { PopupMenu, PopupMenuItem, usePopupMenu } from '~/foundation/ui/controls/PopupMenu';
import { ChevronDownIcon } from '~/foundation/ui/icons/ChevronDownIcon';
import styles from './PickerSelect.module.css';

/** One choice in the menu of a `PickerSelect`. */
export interface PickerOption<Value extends string> {
  value: Value;
  label: string;
  icon?: ReactNode;
  /** The label for screen readers, if only the icon distinguishes this option from another one. */
  spokenLabel?: string;
}

interface PickerSelectProps<Value extends string> {
  /** The name of the setting for screen readers, if the options don't explain themselves. */
  label?: string;
  options: PickerOption<Value>[];
  value: Value;
  onChange: (value: Value) => void;
  /** Shown on the button before the text, instead of the chosen option's icon. */
  icon?: ReactNode;
  /** Whether the options' icons stand before or after their labels. */
  iconsAt?: 'start' | 'end';
}

/** A button that shows the chosen option, for example a company, and opens a menu with all options. */
export function PickerSelect<Value extends string>(props: PickerSelectProps<Value>) {
  const { label, options, value, onChange, icon, iconsAt = 'start' } = props;
  const chosen = options.find((option) => option.value === value);
  // A value that is none of the options is shown as it is.
  const text = chosen?.label ?? value;
  const spokenLabel = label ? `${label}: ${text}` : chosen?.spokenLabel;
  const menu = usePopupMenu();
  return (
    <>
      <button type="button" className={styles.trigger} aria-label={spokenLabel} {...menu.trigger}>
        {icon ?? (iconsAt === 'start' && chosen?.icon)}
        <span className={styles.label}>{text}</span>
        {iconsAt === 'end' && chosen?.icon}
        <ChevronDownIcon size={18} className={styles.chevron} />
      </button>
      {menu.anchor && (
        <PopupMenu
          label={label ?? text}
          anchor={menu.anchor}
          width={menu.anchor.offsetWidth}
          maxHeight="400px"
          onClose={menu.close}
        >
          {options.map((option) => (
            <PopupMenuItem
              key={option.value}
              label={option.spokenLabel}
              isChosen={option === chosen}
              icon={iconsAt === 'start' && option.icon}
              mark={iconsAt === 'end' && option.icon}
              onClick={() => onChange(option.value)}
            >
              {option.label}
            </PopupMenuItem>
          ))}
        </PopupMenu>
      )}
    </>
  );
}
