import { nativeBridge } from '~/foundation/native/nativeBridge';
import type { SignUpMethod } from '~/foundation/shell/analytics/mobileAnalytics';

/** The phone application counts its new users. Its analytics come with the first of them, and a lost report is no error. */
export async function reportSignUp(method: SignUpMethod, userId?: number | string): Promise<void> {
  if (!nativeBridge().isNative) return;
  try {
    const { trackSignUpCompleted } = await import('~/foundation/shell/analytics/mobileAnalytics');
    await trackSignUpCompleted(method, userId);
  } catch (failure) {
    console.warn('Sign-up not reported', failure);
  }
}
