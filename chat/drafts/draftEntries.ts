// Unsent drafts as the browser keeps them: an entry for each window and composer, so that no window writes over another's.
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import type { KeptAttachments } from '../attachments/keptAttachments';
import type { QuestionUnderWay } from './questionsUnderWay';

export interface KeptDraft {
  text?: string;
  /** The page itself put the text there. */
  isOffered?: boolean;
  attached?: KeptAttachments;
  underWay?: readonly QuestionUnderWay[];
  /** The chat in which these are the words of an edit that is going on. */
  editedIn?: number;
  /** What a tab asks for together with the words. */
  extra?: unknown;
}

export interface DraftEntry {
  windowId: string;
  /** Of the composer: a chat's id, or whatever else outlives the page. */
  name: string;
  savedAt: number;
  draft: KeptDraft;
}

interface EarlierExtra {
  /** Of the studio. */
  photoIds?: readonly string[];
  asideIds?: readonly string[];
  /** Of the films: the picture's address. */
  picture?: string | null;
  photosAside?: readonly string[];
}

/** In the version before, the tabs kept photos of their own. */
function gatherPhotos(draft: KeptDraft): KeptDraft {
  if (!draft.extra) return draft;
  const { photoIds, asideIds, picture, photosAside, ...extra } = draft.extra as EarlierExtra;
  const pictures = photoIds ?? (picture ? [picture] : []);
  const aside = asideIds ?? photosAside ?? [];
  const attached = pictures.length + aside.length > 0 ? { pictures, aside, document: null } : undefined;
  return { ...draft, extra, attached: draft.attached ?? attached };
}

/** In the version before, a question that had left knew how many others in its words there were. */
function withPlace(question: QuestionUnderWay & { alike?: number }): QuestionUnderWay {
  const { alike, ...known } = question;
  return alike === undefined ? known : { ...known, after: 0, kind: known.kind === 'slow' ? 'slow' : 'quick' };
}

const PREFIX = `${storageKeys.CHAT_INPUT_DRAFT} `;
const keyOf = ({ windowId, name }: Pick<DraftEntry, 'windowId' | 'name'>) => `${PREFIX}${windowId} ${name}`;

export function readEntry(place: Pick<DraftEntry, 'windowId' | 'name'>): DraftEntry | undefined {
  const kept = localStore.readJson(keyOf(place)) as Pick<DraftEntry, 'savedAt' | 'draft'> | null;
  if (!kept?.draft) return undefined;
  const draft = gatherPhotos(kept.draft);
  return { ...place, ...kept, draft: { ...draft, underWay: draft.underWay?.map(withPlace) } };
}

export const writeEntry = ({ savedAt, draft, ...place }: DraftEntry): void =>
  localStore.setItem(keyOf(place), JSON.stringify({ savedAt, draft }));

export const removeEntry = (place: Pick<DraftEntry, 'windowId' | 'name'>): void => localStore.removeItem(keyOf(place));

/** Of every window, the newest first. */
export const readEntries = (): DraftEntry[] =>
  localStore
    .keys()
    .filter((key) => key.startsWith(PREFIX))
    .map((key) => key.split(' '))
    .flatMap(([, windowId = '', ...name]) => readEntry({ windowId, name: name.join(' ') }) ?? [])
    .sort((one, other) => other.savedAt - one.savedAt);
