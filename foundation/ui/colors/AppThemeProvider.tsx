import { MantineProvider } from '@mantine/core';
import type { ReactNode } from 'react';
import { AnnouncementRegion } from '../announcements';
import { MissingPartsNotice } from '../lateParts/MissingPartsNotice';
import { ToastHost } from '../toasts/ToastHost';
import { colorModeManager } from './colorMode';
import { appTheme } from './theme';
import '../kit.css';

/**
 * Gives all pages Mantine's settings, the live region for screen readers, toasts, and the notice that a part of the
 * code couldn't be loaded.
 */
export function AppThemeProvider({ children }: { children: ReactNode }) {
  return (
    <MantineProvider theme={appTheme} colorSchemeManager={colorModeManager}>
      {children}
      <AnnouncementRegion />
      <ToastHost />
      <MissingPartsNotice />
    </MantineProvider>
  );
}
