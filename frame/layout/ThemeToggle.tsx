/*
 * Draws a header button whose icon and label stand for the mode that a press brings, not for the
 * present one. In dark mode it shows the sun and offers light mode. It keeps no state of its own,
 * because `useColorMode` supplies both the mode and the function that switches it.
 */
import { UnstyledButton } from '@mantine/core';
import { useLanguage } from '~/foundation/shell/language';
import { useColorMode } from '~/foundation/ui/colors/colorMode';
import { MoonIcon } from '~/foundation/ui/icons/MoonIcon';
import { SunIcon } from '~/foundation/ui/icons/SunIcon';
import styles from './headerControl.module.css';

/** The button that switches between light and dark mode. `color` replaces the icon's usual colour. */
export function ThemeToggle({ color }: { color?: string }) {
  const { colorMode, toggleColorMode } = useColorMode();
  const { t } = useLanguage();
  const isDark = colorMode === 'dark';
  // The name needs its capital letter, because JSX would take a lower-case one for an HTML
  // element.
  const Icon = isDark ? SunIcon : MoonIcon;

  return (
    <UnstyledButton
      className={styles.control}
      data-switch
      data-test-id="theme_toggle"
      aria-label={t(isDark ? 'header:switch_to_light_mode' : 'header:switch_to_dark_mode')}
      onClick={toggleColorMode}
    >
      <Icon size="24px" color={color} />
    </UnstyledButton>
  );
}
