// Finds out when a user insists on another answer: they press "Repeat", get no answer within the time for which the
// page makes them wait, and press "Repeat" again. From then on, they may pay for the question a second time.
import { REPEAT_SEARCH_MS } from '../../questions/questionStates';
import type { Page } from './browser';
import type { Clock } from './clock';

export function createRepeatTracker(clock: Clock, isOffline: () => boolean) {
  /** The ids of questions for which "Repeat" was pressed. */
  const pressed = new Set<string>();
  const waitedInVain = new Set<string>();
  const waitsSince = new Map<string, number>();

  return {
    watch({ chatStore }: Page): void {
      pressed.clear();
      waitsSince.clear();
      chatStore.subscribe(({ chats }) => {
        for (const { send } of chats.values()) {
          const id = send.question?.id ?? '';
          const since = waitsSince.get(id) ?? clock.now();
          if (send.isAwaitingAnswer) waitsSince.set(id, since);
          else waitsSince.delete(id);
          if (send.isStreamRunning) waitedInVain.delete(id);
          // A wait for the answer was in vain only if it lasted at least `REPEAT_SEARCH_MS`. Offline, the page gives up
          // sooner, so that doesn't count.
          const isInVain =
            send.error && !send.isAwaitingAnswer && !isOffline() && clock.now() - since >= REPEAT_SEARCH_MS;
          if (isInVain && pressed.has(id)) waitedInVain.add(id);
        }
      });
    },
    /** Notes that "Repeat" was pressed. Returns whether the user insists on another answer. */
    press(id: string): boolean {
      pressed.add(id);
      return waitedInVain.has(id);
    },
  };
}
