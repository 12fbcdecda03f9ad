// A draft consists of a text, files, options such as the model for a film, and questions that the user has sent but the
// service may not have stored yet. These functions read, merge and restore a draft as a whole.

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
  isPrefilledDraft,
  isStorableEditDraftKey,
  prefillDraft,
  prependToDraft,
  readDraft,
  removePrefilledDraft,
} from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { NEW_CHAT_ID } from '../chatIds';
import { chatIdOfKey, MULTI_MODEL_QUESTION_KEY } from '../chatKeys';
import { chatStore, findChat, updateChat } from '../chatStore';
import { pickedModelOf } from '../newChat';
import { withoutWhitespace } from '../normalize';
import {
  mustReturnToComposer,
  type QuestionUnderWay,
  questionsUnderWay,
  restoreQuestions,
} from '../questions/questionsUnderWay';
import { type KeptDraft, readEntry } from './draftEntries';

/**
 * Functions that read and restore the options of a draft, such as the model that will make a film. The browser stores
 * the options together with the text.
 */
export interface DraftOptionsAccess {
  /** Returns the chosen options, or undefined if the user has chosen none. */
  read: () => unknown;
  restore: (extra: unknown) => void;
  subscribe: (onChange: () => void) => unknown;
}

/** The access to the options of each draft that has options, by the draft key. */
export const draftOptionsByKey = new Map<string, DraftOptionsAccess>();

/**
 * Returns the chat that contains the edited message, even if the user has left the edit for now. `draftKey` is the key
 * of the edit's draft.
 */
const chatOfEdit = (draftKey: string) =>
  [...chatStore.getState().chats.values()].find(({ messages }) =>
    messages.some((message) => editDraftKeyOf(message) === draftKey),
  );

/**
 * Returns the name under which the browser stores a composer's draft, or undefined if the draft can't be stored. The
 * draft is found by this name after a reload, so the form of the names must stay as it is.
 */
export function storedNameOf(draftKey: string): string | undefined {
  if (draftKey === MULTI_MODEL_QUESTION_KEY || isStorableEditDraftKey(draftKey) || draftOptionsByKey.has(draftKey))
    return draftKey;
  const chat = findChat(draftKey);
  // New chats that have no id yet are stored together if they are in the same folder. There can be two: one that the
  // service is still creating, and the next new chat.
  if (chat?.id === NEW_CHAT_ID) return `new ${chat.folderId}`;
  // A message without a service id can't be found after a reload. So the text of its edit is stored with the draft of
  // its chat.
  return chatIdOfKey(draftKey) ?? (hasRoomForDraft(draftKey) ? undefined : chatOfEdit(draftKey)?.id.toString());
}

/**
 * Returns whether a question was refused, and the user has sent the same text with the same photos again. Then only the
 * later question must be kept.
 */
function isSentAgain(draftKey: string, { id, state }: QuestionUnderWay): boolean {
  const messages = findChat(draftKey)?.messages ?? [];
  const place = messages.findIndex((message) => message.id === id);
  const refused = state === 'refused' && messages[place];
  if (!refused) return false;
  const isSame = ({ isAssistant, text }: ChatMessage) =>
    !isAssistant && withoutWhitespace(text) === withoutWhitespace(refused.text);
  return messages.slice(place + 1).some((later) => isSame(later) && haveSamePictures(later, refused));
}

/**
 * Returns a composer's draft as it is stored, or undefined if there is nothing to store. The draft names its files by
 * their ids, because the files are in the browser's database.
 */
export function keptDraftOf(draftKey: string): KeptDraft | undefined {
  const text = readDraft(draftKey) || undefined;
  const attached = toKeptAttachments(readAttachments(draftKey));
  const asked = questionsUnderWay(draftKey).filter((question) => !isSentAgain(draftKey, question));
  const underWay = asked.length > 0 ? asked : undefined;
  const extra = draftOptionsByKey.get(draftKey)?.read();
  if ([text, attached, underWay, extra].every((part) => part === undefined)) return undefined;
  const isOffered = isPrefilledDraft(draftKey) || undefined;
  const kept = { text, isOffered, attached, underWay, model: pickedModelOf(findChat(draftKey)), extra };
  if (!isStorableEditDraftKey(draftKey)) return kept;
  const chat = chatOfEdit(draftKey);
  const edited = chat?.messages.find((message) => editDraftKeyOf(message) === draftKey);
  const isGoingOn = edited?.isEditing;
  // If an edit is being sent or was refused, its text is already stored as a question of the chat.
  const isBeingSent = (question: QuestionUnderWay) =>
    mustReturnToComposer(question) && question.text === readDraft(draftKey);
  if (chat && isGoingOn && questionsUnderWay(chat.key).some(isBeingSent)) return undefined;
  // After a reload, the edited message may not be loaded. Then its chat and photos are known from the draft in storage.
  const before = readEntry({ name: draftKey })?.draft;
  const pictures = edited ? edited.images?.map((address) => photoAt(address).id) : before?.pictures;
  return { ...kept, editedIn: chat?.id ?? before?.editedIn, pictures, isWaiting: !isGoingOn || undefined };
}

/**
 * Returns whether a composer has no draft, so that a stored one can be restored there. A prefilled text that the user
 * hasn't changed doesn't count as a draft.
 */
export function hasRoomForDraft(draftKey: string): boolean {
  const { isOffered, attached, underWay, extra } = keptDraftOf(draftKey) ?? { isOffered: true };
  return Boolean(isOffered) && !attached && !underWay && extra === undefined;
}

/** Merges two drafts into one, because the browser stores both under the same name. See `storedNameOf`. */
export function mergeDrafts(one: KeptDraft | undefined, other: KeptDraft = {}): KeptDraft {
  if (!one) return other;
  const isOffered = one.isOffered && other.isOffered;
  // Keeps only the texts that the user has written or changed. If both texts are prefilled and unchanged, keeps both.
  const own = [one, other].filter((draft) => isOffered || !draft.isOffered);
  const text = own.flatMap(({ text }) => text || []).join('\n');
  // Whether the files can be attached together is checked when they are restored.
  const attached =
    one.attached && other.attached ? [one.attached, other.attached].flat() : (one.attached ?? other.attached);
  const underWay = [...(one.underWay ?? []), ...(other.underWay ?? [])];
  return { ...other, ...one, text, isOffered, attached, underWay, model: one.model ?? other.model };
}

/**
 * Restores a stored draft in its composer: text, files and options. Questions whose request wasn't sent or was refused
 * return to the composer, too. All other questions return only if the service doesn't have them.
 */
export async function applyKeptDraft(draftKey: string, kept: KeptDraft): Promise<void> {
  const { isOffered, underWay = [], model, extra } = kept;
  // The user may have picked another model on this page already.
  if (model && !pickedModelOf(findChat(draftKey))) updateChat(draftKey, { model, pickedModel: model });
  const returning = underWay.filter(mustReturnToComposer);
  const left = underWay.filter((question) => !mustReturnToComposer(question));
  const parts = [...returning, kept];
  const text = parts.flatMap(({ text }) => text || []).join('\n');
  // The files come first, so that nobody sends the text without them.
  const attached = parts.flatMap(({ attached }) => attached ?? []);
  const found =
    attached.length > 0 ? await registerFileLoading(draftKey, Promise.all(attached.map(loadKeptAttachments))) : [];
  for (const attachments of found.reverse()) {
    // The tabs for pictures and films take fewer photos than a chat. So if such a tab already has photos, the restored
    // ones aren't added. The tab may have received photos before the user opened it.
    if (attachments && draftOptionsByKey.has(draftKey)) setAttachmentsIfNone(draftKey, attachments);
    else if (attachments) mergeIntoDraft(draftKey, { text: '', attachments });
  }
  if (extra !== undefined) draftOptionsByKey.get(draftKey)?.restore(extra);
  if (isOffered && returning.length === 0) prefillDraft(text, draftKey);
  else if (text) {
    removePrefilledDraft(draftKey);
    prependToDraft(text, draftKey);
  }
  // When the chat has loaded, its messages show whether the service has these questions. If not, they go back into the
  // composer, too.
  restoreQuestions(draftKey, left);
}
