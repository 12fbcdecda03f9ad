// Asks the service what the next message would cost, because this depends on the length of the chat. If the user has
// turned this hint on, the client asks when they stop typing, when they have attached or removed a document, and when the
// chat has become longer.
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useAttachments } from '~/attachments/attachments';
import type { ContextCalculation, CostHint } from '~/messages/chatViewProps';
import { MIN_COST_REQUEST_LENGTH } from '~/messages/composer/ComposerHints';
import { readDraft } from '~/messages/composer/composerDraft';
import { saveSetting, useSetting } from '~/settings/userSettings';
import { NEW_CHAT_ID } from '../chatIds';
import { calculateCost } from '../messageApi';
import { withDocumentText } from '../newMessage';
import type { Chat } from '../types';

const hide = () => void saveSetting('isShowContextLengthInfo', false);

/** Returns how many requests the next message in a chat would cost, and the functions that update or hide this hint. */
export function useCostHint(chat: Chat, draftKey: string): CostHint {
  const { id: chatId, promptId, model, assistant, messages } = chat;
  // Assistants cost tokens, not requests.
  const isShown = useSetting('isShowContextLengthInfo') && !assistant;
  const { document } = useAttachments(draftKey);
  const [calculation, setCalculation] = useState<ContextCalculation>();
  const [isLoading, setIsLoading] = useState(false);
  const lastRequest = useRef(0);

  const requestCost = useCallback(
    async (typed: string) => {
      // The service can't calculate the price for a new chat, because the chat doesn't exist there yet.
      if (chatId === NEW_CHAT_ID) return;
      const text = withDocumentText(typed, document);
      const request = ++lastRequest.current;
      setIsLoading(true);
      const answer = await calculateCost({ text, chatId, promtId: promptId, model }).catch(() => undefined);
      if (request !== lastRequest.current) return;
      setCalculation(answer);
      setIsLoading(false);
    },
    [chatId, promptId, model, document],
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new chat or document must remove the earlier price.
  useEffect(() => {
    return () => {
      lastRequest.current++;
      setCalculation(undefined);
      setIsLoading(false);
    };
  }, [chatId, document]);

  // The composer requests the price of a longer text. So here only a document without such a text is priced.
  useEffect(() => {
    const typed = readDraft(draftKey);
    if (document && isShown && typed.length < MIN_COST_REQUEST_LENGTH) requestCost(typed);
  }, [document, isShown, requestCost, draftKey]);

  // The last message gets its id when the service has stored it. From then on, it counts for the price.
  const refreshKey = `${chatId} ${promptId} ${model} ${document?.textId} ${messages.at(-1)?.messageId}`;

  return useMemo(
    () => ({
      calculation,
      isLoading,
      requestCost,
      refreshKey,
      isShown,
      onHide: hide,
    }),
    [calculation, isLoading, requestCost, refreshKey, isShown],
  );
}
