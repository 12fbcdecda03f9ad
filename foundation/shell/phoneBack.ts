import { nativeBridge } from '~/foundation/native/nativeBridge';

/** Left to itself, Android's Back button does nothing on the first page. */
export function followPhoneBack(): () => void {
  const { app } = nativeBridge();
  return app.onBack((canGoBack) => {
    if (canGoBack) window.history.back();
    else app.leave();
  });
}
