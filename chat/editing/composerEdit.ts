// On phones a message is edited in the composer. What had been typed there steps aside meanwhile.
import { clearComposer, draftStore, editKeyOf, readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { findChat, updateChat } from '../chatStore';
import type { Chat, ChatPlace } from '../types';
import { withoutMarks } from './messageMarks';

const setAside = (draftKey: string, draft: string | undefined): void =>
  draftStore.setState(({ aside: { [draftKey]: _, ...others } }) => ({
    aside: draft === undefined ? others : { ...others, [draftKey]: draft },
  }));

export function beginEditInComposer(draftKey: string, text: string): void {
  if (draftStore.getState().aside[draftKey] === undefined) setAside(draftKey, readDraft(draftKey));
  writeDraft(draftKey, text);
}

export function endEditInComposer(draftKey: string): void {
  const draft = draftStore.getState().aside[draftKey];
  if (draft === undefined) return;
  setAside(draftKey, undefined);
  writeDraft(draftKey, draft);
}

/** The new text of an edited message is sent, or not wanted any more. */
export function forgetEdited({ messages }: Chat): void {
  for (const message of messages) if (message.isEditing) clearComposer(editKeyOf(message));
}

/** Also of an edit in the message's own place. What was typed there waits for the next one. */
export function cancelEdit(place: ChatPlace): void {
  const chat = findChat(place);
  if (!chat) return;
  endEditInComposer(chat.key);
  updateChat(place, ({ messages }) => ({ messages: withoutMarks(messages) }));
}

/** For the user's own "Cancel". */
export function giveUpEdit(place: ChatPlace): void {
  const chat = findChat(place);
  if (chat) forgetEdited(chat);
  cancelEdit(place);
}
