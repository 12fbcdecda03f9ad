// Shows a shared chat to everybody who has its link. Its content comes from strangers and must be treated as unsafe.
import { Loader } from '@mantine/core';
import { useEffect, useMemo, useState } from 'react';
import { useNavigate } from 'react-router';
import { normalizeMessage } from '~/chat/normalize';
import type { ServerChat } from '~/chat/types';
import { retryWithBackoff } from '~/foundation/http/retryWithBackoff';
import { trackGtagEvent, ymReachGoal } from '~/foundation/shell/analytics/analytics';
import { openDialog } from '~/foundation/shell/dialogs';
import { useLanguage } from '~/foundation/shell/language';
import { PageHead } from '~/foundation/ui/PageHead';
import { ChatView } from '~/messages/ChatView';
import type { MessageActions } from '~/messages/chatViewProps';
import { useChatModelNames } from '~/models/modelNames';
import { getSharedChat } from './visitorApi';

const TITLE_LENGTH = 140;

/**
 * Passed to the sign-up dialog as its `onRegister` callback, so that registrations are reported
 * separately from the opening of the dialog, which `onToggleSpeech` reports itself.
 */
function reportRegistration(): void {
  ymReachGoal('register');
  trackGtagEvent('click', 'shared_chat', 'register', 1);
}

const actions: MessageActions = {
  onToggleSpeech() {
    openDialog('signUp', { onRegister: reportRegistration });
    trackGtagEvent('open', 'shared-chat', 'try_to_change_voice', 1);
  },
};

/**
 * The view is read-only, so there is nothing to send, but it still gets an `onSubmit`.
 */
const doNothing = () => {};

/**
 * Loads the chat for a token and returns undefined until it is there. A load that fails or brings
 * no chat leads to the 404 page.
 */
function useSharedChat(token: string): ServerChat | undefined {
  const navigate = useNavigate();
  // The token is stored with its chat, so that a chat can be matched with the address it was
  // loaded for.
  const [loaded, setLoaded] = useState<{ token: string; chat: ServerChat }>();

  useEffect(() => {
    let isLatest = true;
    // Because `catch` comes before `then`, a failure continues as undefined and takes the same
    // path as an empty result. `replace` drops the address of the missing chat from the history,
    // so the Back button doesn't lead to it again.
    retryWithBackoff(() => getSharedChat(token))
      .catch((failure) => console.warn('Failed to load shared chat:', failure))
      .then((chat) => {
        // Must come before both branches: a late result for an earlier token, or after unmounting,
        // may neither store a chat nor send the visitor to the 404 page.
        if (!isLatest) return;
        if (chat) setLoaded({ token, chat });
        else navigate('/404', { replace: true });
      });
    return () => {
      isLatest = false;
    };
  }, [token, navigate]);

  // When the token changes from `a` to `b`, `loaded` still holds the chat of `a` for a while. The
  // comparison then gives undefined, so the loader appears instead of the wrong chat.
  return loaded?.token === token ? loaded.chat : undefined;
}

export function SharedChatScreen({ token }: { token: string }) {
  const { t } = useLanguage();
  const { modelNameOf } = useChatModelNames();
  const chat = useSharedChat(token);

  const messages = useMemo(() => {
    const all = (chat?.messages ?? []).map(normalizeMessage);
    // Replaces the label of each message that isn't the assistant's, so the page shows the
    // anonymous name there instead of the label that came from `normalizeMessage`.
    return all.map((message) => (message.isAssistant ? message : { ...message, label: t('free_chat:anonymous_name') }));
  }, [chat, t]);
  // Uses the start of the first answer, at most 140 characters. Without an answer, or while the
  // chat is loading, the title is empty.
  const title = messages.find(({ isAssistant }) => isAssistant)?.text.slice(0, TITLE_LENGTH) ?? '';

  return (
    <main style={{ height: '100%' }}>
      <PageHead title={title} description={t('chat:free_chat_description')} />
      <meta name="robots" content="noindex, nofollow" />
      {chat ? (
        <ChatView
          messages={messages}
          isLoading={false}
          displayedUsername={t('free_chat:anonymous_name')}
          modelNameOf={modelNameOf}
          isReadOnly
          actions={actions}
          onSubmit={doNothing}
        />
      ) : (
        <Loader
          size="xl"
          role="status"
          aria-label={t('common:loading')}
          style={{ position: 'fixed', inset: 0, margin: 'auto' }}
        />
      )}
    </main>
  );
}
