// The free chat for visitors. They can ask a few questions and make a few pictures. For films, they see an example of
// each video model.
import { Suspense, useEffect, useState } from 'react';
import { IMAGE_MODE, VIDEO_MODE } from '~/foundation/config/queryKeys';
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { useIsUserBusy } from '~/foundation/ui/controls/userBusy';
import { lazyPart } from '~/foundation/ui/lateParts/lazyPart';
import { loadVisitorModels } from '~/models/modelsStore';
import styles from './FreeChatScreen.module.css';
import { FreeChatTabs } from './FreeChatTabs';
import { FreeTextChat } from './FreeTextChat';
import { useForgetPickedModel, useFreeChatMode } from './freeChatAddress';
import { freeChatStore, resetFreeChat } from './freeChatStore';
import { resetFreePictures } from './freePictures';
import { loadFreeUsage } from './freeUsage';
import { hasSignedInMeanwhile, ignoreRefusedSession, openSignUpGate } from './signUpGate';
import { keepVisitorDrafts } from './visitorDrafts';

const FreeImages = lazyPart(() => import('./FreeImages'));
const FreeVideo = lazyPart(() => import('./FreeVideo'));

const INVITE_AFTER_MS = 3000;

/**
 * Invites the visitor to sign up, once, after the free questions are used up. Waits while the visitor types, an answer
 * arrives or a dialog is open. Does nothing while the page is shown in a frame.
 */
function useSignUpInvitation(): void {
  const { isIframe } = useUrlVariant();
  const isUsedUp = freeChatStore(({ usage }) => usage !== null && usage.count >= usage.max);
  const isUserBusy = useIsUserBusy();
  const [wasInvited, setWasInvited] = useState(false);
  const isDue = isUsedUp && !isIframe && !isUserBusy && !wasInvited;

  useEffect(() => {
    if (!isDue) return;
    const timer = setTimeout(() => {
      setWasInvited(true);
      if (!hasSignedInMeanwhile()) openSignUpGate();
    }, INVITE_AFTER_MS);
    return () => clearTimeout(timer);
  }, [isDue]);
}

/** Shows the tabs of the free chat, and the content of the open tab. */
export function FreeChatScreen() {
  const { isNewVariant } = useUrlVariant();
  const mode = useFreeChatMode();
  useForgetPickedModel(mode);
  useSignUpInvitation();

  // biome-ignore lint/correctness/useExhaustiveDependencies: another browser tab may have used free questions
  useEffect(() => {
    void loadFreeUsage();
  }, [mode]);

  useEffect(() => {
    ignoreRefusedSession();
    // The page doesn't wait for the models' names and icons. Until they are loaded, it shows the client's own names.
    loadVisitorModels().catch((failure) => console.warn('Model lists not loaded', failure));
    const stopKeeping = keepVisitorDrafts();
    return () => {
      stopKeeping();
      resetFreeChat();
      resetFreePictures();
    };
  }, []);

  return (
    <div className={styles.screen} data-variant={isNewVariant ? 'new' : undefined}>
      <FreeChatTabs mode={mode} />
      <main className={styles.window}>
        <Suspense>
          {mode === IMAGE_MODE && <FreeImages />}
          {mode === VIDEO_MODE && <FreeVideo />}
          {mode !== IMAGE_MODE && mode !== VIDEO_MODE && <FreeTextChat />}
        </Suspense>
      </main>
    </div>
  );
}
