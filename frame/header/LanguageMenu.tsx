/*
 * Builds a menu item for each entry of `HEADER_LANGUAGES` and passes the chosen code to the
 * caller, without changing the language itself. The current language is marked with
 * `aria-current`, which the other items leave out.
 */
import { useLanguage } from '~/foundation/shell/language';
import { HoverMenu } from '~/foundation/ui/controls/HoverMenu';
import { GlobeIcon } from '~/foundation/ui/icons/GlobeIcon';
import controlStyles from '~/frame/layout/headerControl.module.css';
import { HEADER_LANGUAGES } from './headerLanguages';
import styles from './menu.module.css';

interface LanguageMenuProps {
  /**
   * Also called for the language that is already in use. In `AppHeader`, this leads to
   * `updateLanguage`, or to an error toast when the device is offline.
   */
  onClick: (code: string) => void;
  /**
   * An explicit `undefined` also gives the default colour, which `AppHeader` relies on.
   */
  color?: string;
}

/** The language menu in the header: a button, and the list of interface languages that it opens. */
export function LanguageMenu({ onClick, color = 'var(--buttonHovered)' }: LanguageMenuProps) {
  const { t, currentLang } = useLanguage();
  return (
    <HoverMenu
      label={t('header:select_language')}
      trigger={<GlobeIcon size="1.5rem" iconColor={color} />}
      triggerClassName={controlStyles.control}
      align="center"
    >
      {HEADER_LANGUAGES.map(([code, label]) => (
        <button
          key={code}
          type="button"
          role="menuitem"
          tabIndex={-1}
          lang={code}
          className={styles.item}
          data-test-id={`language_selector_item_${code}`}
          aria-current={code === currentLang || undefined}
          onClick={() => onClick(code)}
        >
          {label}
        </button>
      ))}
    </HoverMenu>
  );
}
