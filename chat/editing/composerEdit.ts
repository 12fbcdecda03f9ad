// On phones a message is edited in the composer. What had been typed there steps aside meanwhile.
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { findChat, updateChat } from '../chatStore';
import type { ChatPlace } from '../types';
import { withoutMarks } from './messageMarks';

const draftsAside = new Map<string, string>();

export function beginEditInComposer(draftKey: string, text: string): void {
  if (!draftsAside.has(draftKey)) draftsAside.set(draftKey, readDraft(draftKey));
  writeDraft(draftKey, text);
}

export function endEditInComposer(draftKey: string): void {
  const draft = draftsAside.get(draftKey);
  if (draft === undefined) return;
  draftsAside.delete(draftKey);
  writeDraft(draftKey, draft);
}

/** Also of an edit in the message's own place. */
export function cancelEdit(place: ChatPlace): void {
  const chat = findChat(place);
  if (!chat) return;
  endEditInComposer(chat.key);
  updateChat(place, ({ messages }) => ({ messages: withoutMarks(messages) }));
}
