import { useEffect } from 'react';
import { findChat, updateChat } from '../chatStore';
import { fetchNewestAssistants } from './assistantCreation';
import { findLatestAssistantVersion } from './saveAssistant';
import type { Assistant } from './types';

/** Another window may have changed the assistant a moment ago: an editor that opens asks for it anew. */
export function useRefreshAssistant(chatKey: string | undefined, onChanged: (assistant: Assistant) => void): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each opening.
  useEffect(() => {
    const known = findChat(chatKey ?? '')?.assistant;
    // What is being saved here is newer still.
    if (!chatKey || !known || findLatestAssistantVersion(chatKey) !== known) return;
    let isClosed = false;
    const take = (assistant: Assistant | undefined) => {
      // It may have been saved here meanwhile.
      if (isClosed || !assistant || findLatestAssistantVersion(chatKey) !== known) return;
      updateChat(chatKey, { title: assistant.name, model: assistant.model, assistant });
      onChanged(assistant);
    };
    fetchNewestAssistants().then(
      (assistants) => take(assistants.find(({ id }) => id === known.id)),
      () => {},
    );
    return () => {
      isClosed = true;
    };
  }, []);
}
