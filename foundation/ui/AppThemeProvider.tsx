import { MantineProvider } from '@mantine/core';
import { lazy, type ReactNode, Suspense } from 'react';
import { colorModeManager } from './colorMode';
import { ToastHost } from './ToastHost';
import { appTheme } from './theme';
import { countdownStore } from './undoCountdown';

const UndoCountdownToasts = lazy(() =>
  import('./UndoCountdownToasts').then((module) => ({ default: module.UndoCountdownToasts })),
);

import './kit.css';

export function AppThemeProvider({ children }: { children: ReactNode }) {
  return (
    <MantineProvider theme={appTheme} colorSchemeManager={colorModeManager}>
      {children}
      <ToastHost />
      <Countdowns />
    </MantineProvider>
  );
}

/** Their look comes with the first deletion. */
function Countdowns() {
  const isRunning = countdownStore(({ running }) => running.length > 0);
  return isRunning ? (
    <Suspense>
      <UndoCountdownToasts />
    </Suspense>
  ) : null;
}
