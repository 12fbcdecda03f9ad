// What the next message of a long conversation costs. While that is shown, the service is asked as the message is
// written, and again for a document.
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useAttachments } from '~/attachments/attachments';
import type { ContextCalculation, CostHint } from '~/messages/chatViewProps';
import { saveSetting, useSetting } from '~/settings/userSettings';
import { NEW_CHAT_ID } from '../chatIds';
import { calculateCost } from '../sending/messageApi';
import type { Chat } from '../types';

const hide = () => void saveSetting('isShowContextLengthInfo', false);

export function useCostHint({ id: chatId, promptId, model, assistant }: Chat, draftKey: string): CostHint {
  // Assistants are paid for in tokens.
  const isShown = useSetting('isShowContextLengthInfo') && !assistant;
  const documentText = useAttachments(draftKey).document?.text;
  const [calculation, setCalculation] = useState<ContextCalculation>();
  const [isLoading, setIsLoading] = useState(false);
  const lastRequest = useRef(0);

  const requestCost = useCallback(
    async (text: string) => {
      // A new chat has no length yet.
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

  // biome-ignore lint/correctness/useExhaustiveDependencies: what one chat costs says nothing of another.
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
