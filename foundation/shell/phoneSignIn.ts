import { appConfig } from '~/foundation/config/appConfig';
import { nativeBridge } from '~/foundation/native/nativeBridge';

/** Readies the phone's own Google sign-in. A browser signs in through the service instead. */
export async function initializePhoneSignIn(): Promise<void> {
  const bridge = nativeBridge();
  if (!bridge.isNative) return;
  await bridge.googleSignIn.initialize({ web: appConfig.GOOGLE_CLIENT_ID, ios: appConfig.GOOGLE_IOS_CLIENT_ID });
}
