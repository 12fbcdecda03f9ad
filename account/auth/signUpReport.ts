import { nativeBridge } from '~/foundation/native/nativeBridge';
import type { SignUpMethod } from '~/foundation/shell/analytics/mobileAnalytics';

/** Reports a sign-up to the phone app's analytics. Does nothing in a browser, and ignores a failed report. */
export async function reportSignUp(method: SignUpMethod, userId?: number | string): Promise<void> {
  if (!nativeBridge().isNative) return;
  try {
    const { trackSignUpCompleted } = await import('~/foundation/shell/analytics/mobileAnalytics');
    await trackSignUpCompleted(method, userId);
  } catch (failure) {
    console.warn('Sign-up not reported', failure);
  }
}
