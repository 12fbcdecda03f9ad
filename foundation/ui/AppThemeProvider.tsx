import { MantineProvider } from '@mantine/core';
import { Notifications } from '@mantine/notifications';
import type { ReactNode } from 'react';
import { colorModeManager } from './colorMode';
import { appTheme } from './theme';
import './kit.css';

export function AppThemeProvider({ children }: { children: ReactNode }) {
  return (
    <MantineProvider theme={appTheme} colorSchemeManager={colorModeManager}>
      <Notifications containerWidth={360} />
      {children}
    </MantineProvider>
  );
}
