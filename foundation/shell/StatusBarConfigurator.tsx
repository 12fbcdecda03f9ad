import { useMantineColorScheme } from '@mantine/core';
import { useEffect } from 'react';
import { useLocation } from 'react-router';
import { nativeBridge } from '~/foundation/native/nativeBridge';

/**
 * The look of the phone's status bar in dark and light mode. The colours are our palette's brand-750 and brand-100. The
 * phone draws the bar itself, and doesn't know our CSS variables.
 */
const BAR_LOOKS = {
  dark: { style: 'DARK', background: '#324f48' },
  light: { style: 'LIGHT', background: '#dfeae7' },
} as const;

async function configureStatusBar({ style, background }: (typeof BAR_LOOKS)[keyof typeof BAR_LOOKS]): Promise<void> {
  const { statusBar } = nativeBridge();
  try {
    await statusBar.setStyle(style);
    await statusBar.setOverlaysWebView(true);
    await statusBar.setBackgroundColor(background);
  } catch (failure) {
    console.error('Failed to configure status bar:', failure);
  }
}

/** Keeps the phone's status bar in the colours of the page. Only the phone app renders this component. */
export default function StatusBarConfigurator() {
  const { colorScheme } = useMantineColorScheme();
  const { pathname } = useLocation();

  // biome-ignore lint/correctness/useExhaustiveDependencies: the phone may reset its status bar when the page changes
  useEffect(() => {
    void configureStatusBar(BAR_LOOKS[colorScheme === 'dark' ? 'dark' : 'light']);
  }, [colorScheme, pathname]);

  return null;
}
