import { nativeBridge } from '~/foundation/native/nativeBridge';
import { addEntries, isAtStart } from './dialogHistory';

/** Left to itself, Android's Back button does nothing on the first page. */
export function followPhoneBack(): () => void {
  const { app } = nativeBridge();
  return app.onBack(() => {
    // On a busy phone the press can overtake the entry of what has just opened.
    addEntries();
    if (window.navigation.canGoBack && !isAtStart()) window.history.back();
    else app.leave();
  });
}
