import { useEffect } from 'react';
import type { Assistant } from '../assistantTypes';
import { findChat, updateChat } from '../chatStore';
import { fetchNewestAssistants } from './assistantCreation';
import { findLatestAssistantVersion } from './saveAssistant';

/**
 * Loads the assistant again when its editor opens, because another browser tab or device may have changed it. Older
 * assistants, which aren't on the first page of the service's list, keep their known settings.
 */
export function useRefreshAssistant(chatKey: string | undefined, onChanged: (assistant: Assistant) => void): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once for each opening.
  useEffect(() => {
    const known = findChat(chatKey ?? '')?.assistant;
    // Settings that are being saved here are newer than those on the service.
    if (!chatKey || !known || findLatestAssistantVersion(chatKey) !== known) return;
    let isClosed = false;
    const take = (assistant: Assistant | undefined) => {
      // The assistant may have been saved here during the request.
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
