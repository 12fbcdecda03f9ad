import { nativeBridge } from '~/foundation/native/nativeBridge';
import { addDialogEntries, isAtHistoryStart } from './dialogHistory';

/**
 * Handles Android's Back button, which goes back or, on the first page, minimizes the app. Without this listener, the
 * button does nothing on the first page.
 */
export function listenToPhoneBack(): () => void {
  const { app } = nativeBridge();
  return app.onBack(() => {
    // On a slow phone, the user may press Back before a dialog that has just opened has its history entry. So the entry
    // is added now, and Back closes the dialog.
    addDialogEntries();
    if (window.navigation.canGoBack && !isAtHistoryStart()) window.history.back();
    else app.minimize();
  });
}
