import { nativeBridge } from '~/foundation/native/nativeBridge';
import { isAtStart } from './dialogHistory';

/** Left to itself, Android's Back button does nothing on the first page. */
export function followPhoneBack(): () => void {
  const { app } = nativeBridge();
  return app.onBack((canGoBack) => {
    if (canGoBack && !isAtStart()) window.history.back();
    else app.leave();
  });
}
