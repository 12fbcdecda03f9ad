import { nativeBridge } from '~/foundation/native/nativeBridge';
import { addDialogEntries, isAtHistoryStart } from './dialogHistory';

/** Left to itself, Android's Back button does nothing on the first page. */
export function listenToPhoneBack(): () => void {
  const { app } = nativeBridge();
  return app.onBack(() => {
    // On a busy phone the press can overtake the entry of what has just opened.
    addDialogEntries();
    if (window.navigation.canGoBack && !isAtHistoryStart()) window.history.back();
    else app.minimize();
  });
}
