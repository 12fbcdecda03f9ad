// Pictures that were being made when the page was loaded anew. They have no cards any more, but they are paid for: each
// joins the others once the service has it. The words that led to none come back.
import { storageKeys } from '~/foundation/config/storageKeys';
import { sessionStore } from '~/foundation/native/storage';
import { translate } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { fillComposer } from '~/messages/composer/composerDraft';
import { findLostEntry, type Trace } from '../placeOrder';
import { addPicture, STUDIO_DRAFT_KEY } from './studioStore';

interface Unfinished {
  userId: number;
  /** Those of the user, if he wrote any. */
  words?: string;
  /** Without one the order has not gone out yet. */
  trace?: Trace;
}

const PREFIX = storageKeys.UNFINISHED_PICTURE_PREFIX;

/** Those of this page, whose answers still come. */
const ownCards = new Set<string>();

const userId = () => userStore.getState().user?.id ?? 0;

export function rememberOrder(cardId: string, words?: string, trace?: Trace): void {
  ownCards.add(cardId);
  sessionStore.setItem(PREFIX + cardId, JSON.stringify({ userId: userId(), words, trace } satisfies Unfinished));
}

export function forgetOrder(cardId: string): void {
  ownCards.delete(cardId);
  sessionStore.removeItem(PREFIX + cardId);
}

export async function findUnfinishedPictures(): Promise<void> {
  const ends: Promise<{ words?: string; isMade: boolean }>[] = [];
  for (const key of sessionStore.keys().filter((name) => name.startsWith(PREFIX))) {
    const cardId = key.slice(PREFIX.length);
    const order = sessionStore.readJson(key) as Unfinished | null;
    if (ownCards.has(cardId) || order?.userId !== userId()) continue;
    ownCards.add(cardId);
    ends.push(findPicture(cardId, order));
  }
  const orders = await Promise.all(ends);
  // Several pictures may have been asked for with the same words.
  const made = new Set(orders.filter(({ isMade }) => isMade).map(({ words }) => words));
  const unheard = new Set(orders.map(({ words }) => words).filter((words) => words && !made.has(words)));
  for (const words of unheard) fillComposer(words ?? '', STUDIO_DRAFT_KEY);
  if (unheard.size > 0) toasts.errorToast(translate('common:unknown_error_repeat'));
}

async function findPicture(cardId: string, { words, trace }: Unfinished) {
  const picture = trace && (await findLostEntry(trace));
  if (picture) addPicture(picture);
  forgetOrder(cardId);
  return { words, isMade: Boolean(picture) };
}
