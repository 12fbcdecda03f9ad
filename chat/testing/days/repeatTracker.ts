// When a user insists: he has pressed "Repeat" for a question, then waited in vain for as long as the page had him wait, and
// presses it once more. From then on he pays for it anew of his own will.
import { REPEAT_SEARCH_MS } from '../../questions/questionStates';
import type { Page } from './browser';
import type { Clock } from './clock';

export function createRepeatTracker(clock: Clock, isOffline: () => boolean) {
  /** By the ids of questions. */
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
          // Nobody is told sooner, unless he is offline.
          const isInVain =
            send.error && !send.isAwaitingAnswer && !isOffline() && clock.now() - since >= REPEAT_SEARCH_MS;
          if (isInVain && pressed.has(id)) waitedInVain.add(id);
        }
      });
    },
    /** True when he insists. */
    press(id: string): boolean {
      pressed.add(id);
      return waitedInVain.has(id);
    },
  };
}
