import { nativeBridge } from '~/foundation/native/nativeBridge';
import { addDialogEntries, isAtHistoryStart } from './dialogHistory';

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
