// The small line below the composer: the length of the text, what it costs, and useful keys.
import { useEffect, useEffectEvent, useRef } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { Markup } from '~/foundation/ui/Markup';
import { useIsMac } from '~/foundation/ui/screen';
import type { CostHint } from '../chatViewProps';
import styles from './Composer.module.css';
import { draftStore, readDraft } from './composerDraft';

const ComposerCost = lazyOverlay(() => import('./ComposerCost'));

/** How long the user must stop typing before the cost of the message is requested. */
export const COST_REQUEST_DELAY_MS = 2000;
/** The cost of a shorter text isn't requested. */
export const MIN_COST_REQUEST_LENGTH = 3;

function useCostRequest(draftKey: string, costHint?: CostHint) {
  const ask = useEffectEvent((text: string) => costHint?.requestCost(text));
  const isAsking = costHint?.isShown === true;
  const refreshKey = costHint?.refreshKey;
  /** The last text whose cost was requested, unless the user has changed it since. */
  const restedText = useRef<string>(undefined);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new `refreshKey` means that the cost must be requested again
  useEffect(() => {
    if (!isAsking) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let awaited = '';
    const askLater = () => {
      const text = readDraft(draftKey);
      if (text === awaited) return;
      awaited = text;
      clearTimeout(timer);
      if (text === restedText.current) return ask(text);
      restedText.current = undefined;
      if (text.length < MIN_COST_REQUEST_LENGTH) return;
      timer = setTimeout(() => {
        restedText.current = text;
        ask(text);
      }, COST_REQUEST_DELAY_MS);
    };
    askLater();
    const stop = draftStore.subscribe(askLater);
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, [draftKey, isAsking, refreshKey]);
}

interface ComposerHintsProps {
  draftKey: string;
  costHint?: CostHint;
  /** The id of the text that names the cost. The composer's text field refers to this text as its description. */
  costId: string;
  hasShortcutHint: boolean;
}

/** Shows the length of the text, its cost, and the keys that the user can press. */
export function ComposerHints({ draftKey, costHint, costId, hasShortcutHint }: ComposerHintsProps) {
  const { t } = useLanguage();
  const isMac = useIsMac();
  const count = draftStore(({ texts }) => (texts[draftKey] ?? '').length);
  useCostRequest(draftKey, costHint);

  const isCostly = (costHint?.calculation?.requestLengthCoefficient ?? 0) > 1;
  const button = t(isMac ? 'chat:press_button_cmd' : 'chat:press_button_ctrl');

  return (
    <div className={styles.hints}>
      {costHint && count > 0 && (
        <span className={styles.cost}>
          <span dir="auto">{t('chat:symbols', { count })}</span>
          {isCostly && costHint.isShown && <ComposerCost {...costHint} id={costId} />}
        </span>
      )}
      {hasShortcutHint && (
        <span className={styles.keys} dir="auto">
          <Markup of="chat:formatted_button" values={{ button }} />
        </span>
      )}
    </div>
  );
}
