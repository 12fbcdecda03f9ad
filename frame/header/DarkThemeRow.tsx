import { useLanguage } from '~/foundation/shell/language';
import { useColorMode } from '~/foundation/ui/colors/colorMode';
import { MoonIcon } from '~/foundation/ui/icons/MoonIcon';
import { SunIcon } from '~/foundation/ui/icons/SunIcon';
import styles from './menu.module.css';

/** The row of the user menu that switches between light and dark. Only for the phone app: its header has no toggle. */
export function DarkThemeRow() {
  const { t } = useLanguage();
  const { colorMode, toggleColorMode } = useColorMode();
  const isDark = colorMode === 'dark';
  const Icon = isDark ? MoonIcon : SunIcon;

  return (
    <button
      type="button"
      role="menuitemcheckbox"
      tabIndex={-1}
      aria-checked={isDark}
      className={styles.item}
      onClick={toggleColorMode}
    >
      <Icon size="16px" />
      {t('header:dark_theme')}
      <span className={styles.switch} />
    </button>
  );
}
