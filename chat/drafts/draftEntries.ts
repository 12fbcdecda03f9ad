// Stores unsent drafts in the browser. Each browser tab has an entry for each composer, so that no tab overwrites the
// drafts of another one.

import type { KeptAttachments } from '~/attachments/keptAttachments';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { browserTabId as ownId } from '~/foundation/shell/browserTabs';
import { NEW_CHAT_ID } from '../chatIds';
import { chatWithId } from '../chatStore';
import { mustReturnToComposer, type QuestionUnderWay } from '../questions/questionsUnderWay';

/**
 * A composer's draft as the browser stores it: in the local storage under `chatInputDraft TAB COMPOSER`. So the fields
 * must keep their names.
 */
export interface KeptDraft {
  text?: string;
  /** The page itself has put the text into the composer, and the user hasn't changed it. */
  isOffered?: boolean;
  /** The files of the draft. A list if several drafts were merged. */
  attached?: KeptAttachments | readonly KeptAttachments[];
  underWay?: readonly QuestionUnderWay[];
  /** The id of the chat whose message is edited. Only the draft of an edit has it. */
  editedIn?: number;
  /** The user has left the edit. The edit goes on when the user edits the message again. */
  isWaiting?: boolean;
  /** The photos of the edited message. They are stored here, too, because another device may delete the message. */
  pictures?: readonly string[];
  /** The model that the user has picked for a new chat. */
  model?: string;
  /** The options that the user has chosen for the text, such as the model for a film. */
  extra?: unknown;
}

/**
 * An entry of the local storage: `windowId` and `name` are parts of its key. `savedAt` and `draft` are its value, so
 * these two must keep their names.
 */
export interface DraftEntry {
  windowId: string;
  /** The composer's name: the id of its chat, or another name that stays the same after a reload. */
  name: string;
  /**
   * Written again whenever the user leaves the page. So it tells when the browser tab was last open, not how old the
   * text is.
   */
  savedAt: number;
  draft: KeptDraft;
}

/** Identifies an entry of this browser tab, or of the browser tab `windowId`. */
type Place = Pick<DraftEntry, 'name'> & Partial<DraftEntry>;

const PREFIX = `${storageKeys.CHAT_INPUT_DRAFT} `;
const keyOf = ({ windowId = ownId(), name }: Place) => `${PREFIX}${windowId} ${name}`;

/** Returns a composer's draft as the browser has stored it. */
export function readEntry(place: Place): DraftEntry | undefined {
  const kept = localStore.readJson(keyOf(place)) as Pick<DraftEntry, 'savedAt' | 'draft'> | null;
  return kept?.draft && { windowId: ownId(), ...place, ...kept };
}

/** Stores a composer's draft in the browser. */
export const writeEntry = ({ savedAt = Date.now(), draft, ...place }: Place & Pick<DraftEntry, 'draft'>): void =>
  localStore.setItem(keyOf(place), JSON.stringify({ savedAt, draft }));

/** Removes a composer's stored draft from the browser. */
export const removeEntry = (place: Place): void => localStore.removeItem(keyOf(place));

/** Returns the entries of all browser tabs, the newest first. */
export const readEntries = (): DraftEntry[] =>
  localStore
    .keys()
    .filter((key) => key.startsWith(PREFIX))
    .map((key) => key.split(' '))
    .flatMap(([, windowId = '', ...name]) => readEntry({ windowId, name: name.join(' ') }) ?? [])
    .sort((one, other) => other.savedAt - one.savedAt);

/**
 * Returns the ids of the chats that have a stored draft, but aren't loaded. They may be further down in the chat list, or
 * deleted.
 */
export function findUnloadedChatsWithDrafts(): number[] {
  const ids = readEntries().map(({ name, draft }) => draft.editedIn ?? Number(name));
  return [...new Set(ids)].filter((id) => id > NEW_CHAT_ID && !chatWithId(id));
}

/**
 * Deletes the unsent drafts of all browser tabs. Questions that were sent and have no answer yet stay stored, and so do
 * their photos.
 */
export function forgetUnsentDrafts(): void {
  for (const { draft, ...place } of readEntries()) {
    const underWay = draft.underWay?.filter((question) => !mustReturnToComposer(question)) ?? [];
    if (underWay.length > 0) writeEntry({ ...place, draft: { underWay } });
    else removeEntry(place);
  }
  // An earlier version had a single entry for all browser tabs.
  localStore.removeItem(storageKeys.CHAT_INPUT_DRAFT);
}
