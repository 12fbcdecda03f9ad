import { useEffect } from 'react';
import type { Assistant } from '../assistantTypes';
import { getFirstChats } from '../chatApi';
import { findChat, updateChat } from '../chatStore';
import { assistantsOf, fetchNewestAssistants } from './assistantCreation';
import { findLatestAssistantVersion } from './saveAssistant';

/**
 * Returns the service's newest version of an assistant, or undefined if the service doesn't have it. Another device may
 * have cleared its chat since, so that the assistant has another chat.
 */
async function fetchAssistant({ id, chatContextId }: Assistant): Promise<Assistant | undefined> {
  const isSame = (assistant: Assistant) => assistant.id === id;
  return (await fetchNewestAssistants()).find(isSame) ?? assistantsOf(await getFirstChats(chatContextId)).find(isSame);
}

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
