import { useEffect } from 'react';
import type { Assistant } from '../assistantTypes';
import { findChat, updateChat } from '../chatStore';
import { fetchAssistant } from './assistantCreation';
import { findLatestAssistantVersion } from './saveAssistant';

/**
 * Loads the assistant again when its editor opens, because another browser tab or device may have changed it. Otherwise
 * saving would overwrite the newer settings.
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
    fetchAssistant(known).then(take, () => {});
    return () => {
      isClosed = true;
    };
  }, []);
}
