/*
 * Puts the children inside Mantine's provider with the app's theme and color mode manager. The
 * toasts and the notice are mounted after them, within the same provider.
 */
import { MantineProvider } from '@mantine/core';
import type { ReactNode } from 'react';
import { colorModeManager } from './colorMode';
import { MissingPartsNotice } from './MissingPartsNotice';
import { ToastHost } from './ToastHost';
import { appTheme } from './theme';
import './kit.css';

export function AppThemeProvider({ children }: { children: ReactNode }) {
  return (
    <MantineProvider theme={appTheme} colorSchemeManager={colorModeManager}>
      {children}
      <ToastHost />
      <MissingPartsNotice />
    </MantineProvider>
  );
}
