// Unsent drafts as the browser keeps them: an entry for each window and composer, so that no window writes over another's.

import type { KeptAttachments } from '~/attachments/keptAttachments';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { browserTabId as ownId } from '~/foundation/shell/browserTabs';
import { isForComposer, type QuestionUnderWay } from '../questions/questionsUnderWay';

export interface KeptDraft {
  text?: string;
  /** The page itself put the text there. */
  isOffered?: boolean;
  /** Several where drafts have joined. */
  attached?: KeptAttachments | readonly KeptAttachments[];
  underWay?: readonly QuestionUnderWay[];
  /** The chat in which these are the words of an edit. */
  editedIn?: number;
  /** That edit was left, and goes on when its message is edited again. */
  isWaiting?: boolean;
  /** The photos of the edited message, which holds them only for as long as it is there. */
  pictures?: readonly string[];
  /** What a tab asks for together with the words. */
  extra?: unknown;
}

export interface DraftEntry {
  windowId: string;
  /** Of the composer: a chat's id, or whatever else outlives the page. */
  name: string;
  /** Anew whenever the page is left: when its window was last there, not how old the words are. */
  savedAt: number;
  draft: KeptDraft;
}

/** In this window, unless it says another one. */
type Place = Pick<DraftEntry, 'name'> & Partial<DraftEntry>;

const PREFIX = `${storageKeys.CHAT_INPUT_DRAFT} `;
const keyOf = ({ windowId = ownId(), name }: Place) => `${PREFIX}${windowId} ${name}`;

export function readEntry(place: Place): DraftEntry | undefined {
  const kept = localStore.readJson(keyOf(place)) as Pick<DraftEntry, 'savedAt' | 'draft'> | null;
  return kept?.draft && { windowId: ownId(), ...place, ...kept };
}

export const writeEntry = ({ savedAt = Date.now(), draft, ...place }: Place & Pick<DraftEntry, 'draft'>): void =>
  localStore.setItem(keyOf(place), JSON.stringify({ savedAt, draft }));

export const removeEntry = (place: Place): void => localStore.removeItem(keyOf(place));

/** Of every window, the newest first. */
export const readEntries = (): DraftEntry[] =>
  localStore
    .keys()
    .filter((key) => key.startsWith(PREFIX))
    .map((key) => key.split(' '))
    .flatMap(([, windowId = '', ...name]) => readEntry({ windowId, name: name.join(' ') }) ?? [])
    .sort((one, other) => other.savedAt - one.savedAt);

/** Of every window. Questions that have left stay, and so do their photos. */
export function forgetUnsentDrafts(): void {
  for (const { draft, ...place } of readEntries()) {
    const underWay = draft.underWay?.filter((question) => !isForComposer(question)) ?? [];
    if (underWay.length > 0) writeEntry({ ...place, draft: { underWay } });
    else removeEntry(place);
  }
  // An earlier version had one for all windows.
  localStore.removeItem(storageKeys.CHAT_INPUT_DRAFT);
}
