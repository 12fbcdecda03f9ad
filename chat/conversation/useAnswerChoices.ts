// Returns the two buttons below the last message. Usually they ask the model to rephrase or continue its answer. While
// a question with links waits for the user's decision, the buttons decide whether the model reads the linked pages.
import { useMemo } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import type { AnswerChoice } from '~/messages/chatViewProps';
import { useSetting } from '~/settings/userSettings';
import { answerLinkQuestion } from '../sending/linkQuestion';
import type { Chat } from '../types';

/**
 * Returns the buttons below the last message. They rephrase or continue the answer. If the chat asks whether the service
 * should read linked pages, they are "Yes" and "Skip".
 */
export function useAnswerChoices(chat: Chat, sendDirectly: (text: string) => void): AnswerChoice[] {
  const { key, send } = chat;
  const { linksToConfirm, hasStreamingError } = send;
  const { t } = useLanguage();
  const hasFollowUps = useSetting('isPotentialQuestionsActive');
  const isAskedForLinks = linksToConfirm.length > 0;
  // "Rephrase" and "Continue" refer to the last message, so they are hidden while it is marked for deletion. An open
  // edit also marks it, because the edited question will replace all messages below.
  const isLastMarkedToDelete = chat.messages.at(-1)?.isMarkedToDelete ?? false;

  return useMemo(() => {
    if (isAskedForLinks) {
      return [
        { label: t('chat:yes'), onChoose: () => answerLinkQuestion(key, true) },
        { label: t('common:skip'), onChoose: () => answerLinkQuestion(key, false) },
      ];
    }
    if (isLastMarkedToDelete || !hasFollowUps || hasStreamingError) return [];
    return [t('chat:rephrase_answer'), t('chat:continue_answer')].map((label) => ({
      label,
      onChoose: () => sendDirectly(label),
    }));
  }, [key, isAskedForLinks, isLastMarkedToDelete, hasFollowUps, hasStreamingError, t, sendDirectly]);
}
