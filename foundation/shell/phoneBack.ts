import { useEffect } from 'react';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { useAppType } from './appType';
import { addDialogEntries, isAtHistoryStart, useIsPageCovered } from './dialogHistory';

/**
 * Handles Android's Back button, which goes back or, on the first page, minimizes the app. Without this listener, the
 * button does nothing on the first page.
 */
export function listenToPhoneBack(): () => void {
  const { app } = nativeBridge();
  return app.onBack(() => {
    // A dialog gets its history entry a moment after it opens. On a slow phone, the user may press Back before that. So
    // the entry is added here, and Back closes the dialog and doesn't leave the page.
    addDialogEntries();
    if (window.navigation.canGoBack && !isAtHistoryStart()) window.history.back();
    else app.minimize();
  });
}

function closeTopmostDialog(): void {
  // The dialog may not have its history entry yet, as in `listenToPhoneBack`.
  addDialogEntries();
  window.history.back();
}

/**
 * Shows Telegram's own Back button while something covers the page. On Android, the phone's Back button presses it, or
 * closes the whole client while it is hidden.
 */
export function useTelegramBack(): void {
  const backButton = useAppType().webApp?.BackButton;
  const isPageCovered = useIsPageCovered();
  useEffect(() => {
    if (!backButton || !isPageCovered) return;
    backButton.onClick(closeTopmostDialog);
    backButton.show();
    return () => {
      backButton.offClick(closeTopmostDialog);
      backButton.hide();
    };
  }, [backButton, isPageCovered]);
}
