// A draft is one thing: words, what is attached, questions that are under way, and what a tab adds. It is read and given
// back as a whole.

import {
  haveSamePictures,
  mergeIntoDraft,
  readAttachments,
  registerFileLoading,
  setAttachmentsIfNone,
} from '~/attachments/attachments';
import { loadKeptAttachments, toKeptAttachments } from '~/attachments/keptAttachments';
import { photoAt } from '~/attachments/keptFiles';
import {
  editDraftKeyOf,
  isOfferedDraft,
  isStorableEditDraftKey,
  offerDraft,
  prependToDraft,
  readDraft,
  removeOfferedDraft,
} from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { NEW_CHAT_ID } from '../chatIds';
import { chatIdOfKey, MULTI_MODEL_QUESTION_KEY } from '../chatKeys';
import { chatStore, findChat } from '../chatStore';
import { withoutWhitespace } from '../normalize';
import {
  isForComposer,
  type QuestionUnderWay,
  questionsUnderWay,
  restoreQuestions,
} from '../questions/questionsUnderWay';
import { type KeptDraft, readEntry } from './draftEntries';

/** What a tab asks for together with the words: they are kept and given back as one. */
export interface DraftOptionsAccess {
  /** Nothing when nothing was chosen. */
  read: () => unknown;
  restore: (extra: unknown) => void;
  subscribe: (onChange: () => void) => unknown;
}

/** By the tab's key. */
export const draftOptionsByKey = new Map<string, DraftOptionsAccess>();

/** The chat whose message is edited under this key, now or the next time. */
const chatOfEdit = (draftKey: string) =>
  [...chatStore.getState().chats.values()].find(({ messages }) =>
    messages.some((message) => editDraftKeyOf(message) === draftKey),
  );

/** By which the next page finds the composer again. */
export function storedNameOf(draftKey: string): string | undefined {
  if (draftKey === MULTI_MODEL_QUESTION_KEY || isStorableEditDraftKey(draftKey) || draftOptionsByKey.has(draftKey))
    return draftKey;
  const chat = findChat(draftKey);
  if (chat?.id === NEW_CHAT_ID) return `new ${chat.folderId}`;
  // What is typed in a message for which the service has no id yet joins the words of its chat.
  return chatIdOfKey(draftKey) ?? (hasRoomForDraft(draftKey) ? undefined : chatOfEdit(draftKey)?.id.toString());
}

/** Refused, and typed once more since, about the same photos: that has its answer, or is kept in its place. */
function isAskedAnew(draftKey: string, { id, state }: QuestionUnderWay): boolean {
  const messages = findChat(draftKey)?.messages ?? [];
  const place = messages.findIndex((message) => message.id === id);
  const refused = state === 'refused' && messages[place];
  if (!refused) return false;
  const isSame = ({ isAssistant, text }: ChatMessage) =>
    !isAssistant && withoutWhitespace(text) === withoutWhitespace(refused.text);
  return messages.slice(place + 1).some((later) => isSame(later) && haveSamePictures(later, refused));
}

/** As the next page is to find it. What is attached goes into the browser's database. */
export function keptDraftOf(draftKey: string): KeptDraft | undefined {
  const text = readDraft(draftKey) || undefined;
  const attached = toKeptAttachments(readAttachments(draftKey));
  const asked = questionsUnderWay(draftKey).filter((question) => !isAskedAnew(draftKey, question));
  const underWay = asked.length > 0 ? asked : undefined;
  const extra = draftOptionsByKey.get(draftKey)?.read();
  if ([text, attached, underWay, extra].every((part) => part === undefined)) return undefined;
  const kept = { text, isOffered: isOfferedDraft(draftKey) || undefined, attached, underWay, extra };
  if (!isStorableEditDraftKey(draftKey)) return kept;
  const chat = chatOfEdit(draftKey);
  const edited = chat?.messages.find((message) => editDraftKeyOf(message) === draftKey);
  const isGoingOn = edited?.isEditing;
  // While an edit is being sent, its words are kept as those of a question.
  const isBeingSent = (question: QuestionUnderWay) => isForComposer(question) && question.text === readDraft(draftKey);
  if (chat && isGoingOn && questionsUnderWay(chat.key).some(isBeingSent)) return undefined;
  // Its message may be gone by the time its chat is loaded anew.
  const before = readEntry({ name: draftKey })?.draft;
  const pictures = edited ? edited.images?.map((address) => photoAt(address).id) : before?.pictures;
  return { ...kept, editedIn: chat?.id ?? before?.editedIn, pictures, isWaiting: !isGoingOn || undefined };
}

/** A text that the page offers gives way. */
export function hasRoomForDraft(draftKey: string): boolean {
  const { isOffered, attached, underWay, extra } = keptDraftOf(draftKey) ?? { isOffered: true };
  return Boolean(isOffered) && !attached && !underWay && extra === undefined;
}

/** The words of an edit may join those of its chat, and a new chat that is still being made those of the next. */
export function mergeDrafts(one: KeptDraft | undefined, other: KeptDraft = {}): KeptDraft {
  if (!one) return other;
  const isOffered = one.isOffered && other.isOffered;
  // What the page offers gives way, such as the words of an edit that nobody has changed.
  const own = [one, other].filter((draft) => isOffered || !draft.isOffered);
  const text = own.flatMap(({ text }) => text || []).join('\n');
  // Whether both can go together is seen when they are given back.
  const attached =
    one.attached && other.attached ? [one.attached, other.attached].flat() : (one.attached ?? other.attached);
  const underWay = [...(one.underWay ?? []), ...(other.underWay ?? [])];
  return { ...other, ...one, text, isOffered, attached, underWay };
}

export async function applyKeptDraft(draftKey: string, kept: KeptDraft): Promise<void> {
  const { isOffered, underWay = [], extra } = kept;
  // What never left, or was refused, goes back into the composer.
  const returning = underWay.filter(isForComposer);
  const left = underWay.filter((question) => !isForComposer(question));
  const parts = [...returning, kept];
  const text = parts.flatMap(({ text }) => text || []).join('\n');
  // First, so that nobody sends the words alone.
  const attached = parts.flatMap(({ attached }) => attached ?? []);
  const found =
    attached.length > 0 ? await registerFileLoading(draftKey, Promise.all(attached.map(loadKeptAttachments))) : [];
  for (const attachments of found.reverse()) {
    // Photos may have come here before the composer was opened. The tabs take fewer.
    if (attachments && draftOptionsByKey.has(draftKey)) setAttachmentsIfNone(draftKey, attachments);
    else if (attachments) mergeIntoDraft(draftKey, { text: '', attachments });
  }
  if (extra !== undefined) draftOptionsByKey.get(draftKey)?.restore(extra);
  if (isOffered && returning.length === 0) offerDraft(text, draftKey);
  else if (text) {
    removeOfferedDraft(draftKey);
    prependToDraft(text, draftKey);
  }
  // These are looked for at the service, and come into the composer after all if it doesn't have them.
  restoreQuestions(draftKey, left);
}
