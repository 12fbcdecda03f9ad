// Drafts that earlier versions have left in a browser, in the form of today.
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore, sessionStore } from '~/foundation/native/storage';
import { windowId } from '~/foundation/shell/windows';
import { type KeptDraft, writeEntry } from './draftEntries';

/** All drafts of a page stood in one entry. */
interface KeptPage {
  savedAt: number;
  isLeft?: boolean;
  drafts: Record<string, { text?: string; sent?: KeptDraft['underWay']; extra?: unknown } | null>;
}

/** A page that ended without a word has said nothing for so long. */
const SILENT_MS = 24 * 60 * 60 * 1000;

function convertPage(key: string, ownPage: string | null): void {
  const page = localStore.readJson(key) as KeptPage | null;
  if (!page || typeof page.drafts !== 'object') return;
  const { savedAt, isLeft, drafts } = page;
  // A window that has not been loaded anew since then still writes there.
  if (!isLeft && key !== ownPage && Date.now() - savedAt < SILENT_MS) return;
  const owner = key.split(' ')[1] ?? '';
  for (const [name, draft] of Object.entries(drafts ?? {})) {
    const { text, sent: underWay, extra } = draft ?? {};
    if (text || underWay?.length || extra) {
      writeEntry({ windowId: owner, name, savedAt, draft: { text, underWay, extra } });
    }
  }
  localStore.removeItem(key);
}

/** A window knew its page by name. Another one may have been quicker to convert what that page has left. */
function takeOwnPage(ownPage: string): void {
  for (const key of localStore.keys().filter((name) => name.startsWith(`${ownPage} `))) {
    const place = `${storageKeys.CHAT_INPUT_DRAFT} ${windowId()}`;
    localStore.setItem(key.replace(ownPage, place), localStore.getItem(key) ?? '');
    localStore.removeItem(key);
  }
}

/** All windows once kept their words under one name, and before that a single text. */
function convertWords(): void {
  const kept = localStore.readJson(storageKeys.CHAT_INPUT_DRAFT);
  for (const [name, draft] of Object.entries(kept && typeof kept === 'object' ? kept : {})) {
    const text: unknown = draft?.text;
    const place = { windowId: 'earlier', name: name.replace(/^(new \d+) .*/, '$1') };
    if (typeof text === 'string') writeEntry({ ...place, savedAt: 0, draft: { text } });
  }
  localStore.removeItem(storageKeys.CHAT_INPUT_DRAFT);
}

/** The next film had entries of its own. */
function convertFilm(key: string): void {
  const {
    prompt,
    photos = [],
    photosAside = [],
    picture,
    chosenModel,
    windowId,
    savedAt,
  } = {
    ...(localStore.readJson(key) as KeptFilm | null),
  };
  const attached = { pictures: photos.map((photoId) => ({ photoId })), document: null };
  const extra = { picture: picture ?? null, model: chosenModel ?? null, photosAside };
  if (windowId && savedAt) {
    writeEntry({ windowId, name: 'film', savedAt, draft: { text: prompt, attached, extra } });
  }
  localStore.removeItem(key);
}

interface KeptFilm {
  prompt?: string;
  photos?: string[];
  photosAside?: string[];
  picture?: string;
  chosenModel?: string | null;
  windowId?: string;
  savedAt?: number;
}

export function convertEarlierEntries(): void {
  const isPage = (key: string) => key.startsWith(`${storageKeys.CHAT_INPUT_DRAFT} `) && key.split(' ').length === 2;
  const ownPage = sessionStore.getItem(storageKeys.KEPT_DRAFTS);
  sessionStore.removeItem(storageKeys.KEPT_DRAFTS);
  convertWords();
  for (const key of localStore.keys().filter(isPage)) convertPage(key, ownPage);
  if (ownPage) takeOwnPage(ownPage);
  const isFilm = (key: string) => key.startsWith(`${storageKeys.VIDEO_WISH_PREFIX}draft_`);
  localStore.keys().filter(isFilm).forEach(convertFilm);
}
