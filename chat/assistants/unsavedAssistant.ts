// Keeps what the user has typed in the assistant editor, because a phone may reload the page while the user fetches the
// bot's token from Telegram.
import { useEffect, useEffectEvent } from 'react';
import { storageKeys } from '~/foundation/config/storageKeys';
import { isStorageOwnedByPage } from '~/foundation/http/pageOwner';
import { sessionStore } from '~/foundation/native/storage';
import type { AssistantFields } from './assistantFields';
import type { SourceListState } from './sourceList';

/** Stored in session storage under `unsaved_assistant`, so its fields must keep their names. */
export interface UnsavedAssistant {
  /** The id of the edited assistant. Missing if the assistant is new. */
  assistantId?: number;
  /** The fields that the user has changed. */
  fields: Partial<AssistantFields>;
  model?: string;
  timezone?: string;
  list: Partial<SourceListState>;
}

/** Returns the changes of an assistant that a reload has interrupted. Without an id, returns those of a new assistant. */
export function readUnsavedAssistant(assistantId: number | undefined): Partial<UnsavedAssistant> {
  const entry = sessionStore.readJson(storageKeys.UNSAVED_ASSISTANT) as UnsavedAssistant | null;
  return entry && entry.assistantId === assistantId ? entry : {};
}

/**
 * Stores the changes when the user leaves the browser tab or the page, and forgets them when the editor closes. `read`
 * returns undefined if nothing has changed. Tokens are never stored, nor the switches that are only on with a token.
 */
export function useKeepUnsavedAssistant(isOpen: boolean, read: () => UnsavedAssistant | undefined): void {
  const keep = useEffectEvent(() => {
    const unsaved = isOpen && isStorageOwnedByPage() && read();
    if (!unsaved) return sessionStore.removeItem(storageKeys.UNSAVED_ASSISTANT);
    const { telegramToken, isTelegramBotActive, calendarToken, isCalendarActive, ...fields } = unsaved.fields;
    sessionStore.setItem(storageKeys.UNSAVED_ASSISTANT, JSON.stringify({ ...unsaved, fields }));
  });

  useEffect(() => {
    if (!isOpen) return;
    const keepIfHidden = () => document.hidden && keep();
    document.addEventListener('visibilitychange', keepIfHidden);
    return () => {
      document.removeEventListener('visibilitychange', keepIfHidden);
      keep();
    };
  }, [isOpen]);
}
