// Pictures that were being made when the page was loaded anew. They have no cards any more, but they are paid for: each
// joins the others once the service has it.
import { sessionStore } from '~/foundation/native/storage';
import { userStore } from '~/foundation/shell/user';
import { findLostEntry, type Trace } from '../placeOrder';
import { addPicture } from './studioStore';

interface Unfinished extends Trace {
  userId: number;
}

const PREFIX = 'unfinished_picture_'; // the card's id follows

/** Those of this page, whose answers still come. */
const ownCards = new Set<string>();

const userId = () => userStore.getState().user?.id ?? 0;

export function rememberOrder(cardId: string, trace: Trace): void {
  ownCards.add(cardId);
  sessionStore.setItem(PREFIX + cardId, JSON.stringify({ ...trace, userId: userId() } satisfies Unfinished));
}

export function forgetOrder(cardId: string): void {
  ownCards.delete(cardId);
  sessionStore.removeItem(PREFIX + cardId);
}

export function findUnfinishedPictures(): void {
  for (const key of sessionStore.keys().filter((name) => name.startsWith(PREFIX))) {
    const cardId = key.slice(PREFIX.length);
    const order = sessionStore.readJson(key) as Unfinished | null;
    if (ownCards.has(cardId) || order?.userId !== userId()) continue;
    ownCards.add(cardId);
    void findLostEntry(order).then((picture) => {
      forgetOrder(cardId);
      if (picture) addPicture(picture);
    });
  }
}
