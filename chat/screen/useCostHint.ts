// Asks the service what the next message would cost, because this depends on the length of the chat. If the user has
// turned this hint on, the client asks when they stop typing, and when they have attached a document.
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useAttachments } from '~/attachments/attachments';
import type { ContextCalculation, CostHint } from '~/messages/chatViewProps';
import { saveSetting, useSetting } from '~/settings/userSettings';
import { NEW_CHAT_ID } from '../chatIds';
import { calculateCost } from '../messageApi';
import type { Chat } from '../types';

const hide = () => void saveSetting('isShowContextLengthInfo', false);

/** Returns how many requests the next message in a chat would cost, and the functions that update or hide this hint. */
export function useCostHint({ id: chatId, promptId, model, assistant }: Chat, draftKey: string): CostHint {
  // Assistants cost tokens, not requests.
  const isShown = useSetting('isShowContextLengthInfo') && !assistant;
  const documentText = useAttachments(draftKey).document?.text;
  const [calculation, setCalculation] = useState<ContextCalculation>();
  const [isLoading, setIsLoading] = useState(false);
  const lastRequest = useRef(0);

  const requestCost = useCallback(
    async (text: string) => {
      // The service can't calculate the price for a new chat, because the chat doesn't exist there yet.
      if (chatId === NEW_CHAT_ID) return;
      const request = ++lastRequest.current;
      setIsLoading(true);
      const answer = await calculateCost({ text, chatId, promtId: promptId, model }).catch(() => undefined);
      if (request !== lastRequest.current) return;
      setCalculation(answer);
      setIsLoading(false);
    },
    [chatId, promptId, model],
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new `chatId` must remove the other chat's price.
  useEffect(() => {
    return () => {
      lastRequest.current++;
      setCalculation(undefined);
      setIsLoading(false);
    };
  }, [chatId]);

  useEffect(() => {
    if (documentText && isShown) requestCost(documentText);
  }, [documentText, isShown, requestCost]);

  return useMemo(
    () => ({
      calculation,
      isLoading,
      requestCost,
      refreshKey: `${chatId} ${promptId} ${model}`,
      isShown,
      onHide: hide,
    }),
    [calculation, isLoading, requestCost, chatId, promptId, model, isShown],
  );
}
