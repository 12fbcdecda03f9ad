import { nativeBridge } from '~/foundation/native/nativeBridge';
import { addDialogEntries, isAtHistoryStart } from './dialogHistory';

/** Handles Android's Back button. Without this listener, the button does nothing on the first page. */
export function listenToPhoneBack(): () => void {
  const { app } = nativeBridge();
  return app.onBack(() => {
    // On a slow phone, the user may press Back before the entry of a dialog that has just opened is added.
    addDialogEntries();
    if (window.navigation.canGoBack && !isAtHistoryStart()) window.history.back();
    else app.minimize();
  });
}
