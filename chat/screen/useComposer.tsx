// The composer as a conversation needs it. While an answer grows nothing here changes, so the composer is not drawn again.
import { useMediaQuery } from '@mantine/hooks';
import { type ClipboardEvent, useCallback, useEffect, useMemo, useRef } from 'react';
import { trackGtagEvent } from '~/foundation/shell/analytics';
import { useLanguage } from '~/foundation/shell/language';
import { useScreenBreakpoint } from '~/foundation/ui/screen';
import { useLayout } from '~/frame/layout/layoutContext';
import type { ComposerProps, InputMenuItem } from '~/messages/chatViewProps';
import { clearComposer, fillComposer, readDraft } from '~/messages/composerDraft';
import { useChatModelNames } from '~/models/modelNames';
import { attachFiles, attachmentStore } from '../attachments';
import { sendMessage } from '../sendMessage';
import type { Chat } from '../types';
import { AttachButton } from './AttachButton';
import { AttachedFiles } from './AttachedFiles';
import { openNewChat } from './openNewChat';
import { resetAssistantChat } from './resetAssistantChat';
import { useCostHint } from './useCostHint';

/** From here on everything that the menu offers stands beside the conversation. */
const WIDE_SCREEN = '(min-width: 1430px)';

/** Text comes with a picture of itself from some programs: then the text is meant. */
function pastePicture(event: ClipboardEvent): void {
  const { items, types } = event.clipboardData;
  const picture = [...items].find(({ type }) => type.startsWith('image/'))?.getAsFile();
  if (!picture || types.includes('text/plain')) return;
  event.preventDefault();
  attachFiles([picture]);
}

const submit = (text: string) => void sendMessage(text);

/** A text sent before the chats are there stays in the composer until they are, and goes then by itself. */
function useSubmit(isReady: boolean, draftKey: string): (text: string) => void {
  const early = useRef<string>(undefined);

  useEffect(() => {
    const text = early.current;
    if (!isReady || text === undefined) return;
    early.current = undefined;
    if (readDraft(draftKey) !== text) return;
    clearComposer(draftKey);
    submit(text);
  }, [isReady, draftKey]);

  const holdBack = useCallback(
    (text: string) => {
      early.current = text;
      fillComposer(text, draftKey);
    },
    [draftKey],
  );

  return isReady ? submit : holdBack;
}

function useMenu({ model, assistant }: Chat, onChooseModel: () => void): InputMenuItem[] {
  const { t } = useLanguage();
  const { openNews } = useLayout();
  const { markedModelNameOf } = useChatModelNames();
  const isWide = useMediaQuery(WIDE_SCREEN);
  const modelName = markedModelNameOf(model);
  const hasAssistant = assistant !== null;

  return useMemo(() => {
    const showNews = () => {
      openNews.onOpen();
      trackGtagEvent('click', 'chat_blog', 'show_news_blogs_mobile', 1);
    };
    const items: InputMenuItem[] = [];
    if (!isWide) {
      if (!hasAssistant) items.push({ title: modelName, testId: 'model_select', onClick: onChooseModel });
      items.push({ title: t('chat:new_chat'), testId: 'chat:new_chat', onClick: openNewChat });
      items.push({ title: t('chat:news'), testId: 'news', onClick: showNews });
    }
    if (hasAssistant) items.push({ title: t('chat:clear_chat'), testId: 'clear_chat', onClick: resetAssistantChat });
    return items;
  }, [isWide, hasAssistant, modelName, onChooseModel, openNews, t]);
}

interface ComposerOptions {
  isReady: boolean;
  draftKey: string;
  onChooseModel: () => void;
}

export function useComposer(chat: Chat, { isReady, draftKey, onChooseModel }: ComposerOptions): ComposerProps {
  const { t } = useLanguage();
  const { isGreaterThan1280: hasRoom } = useScreenBreakpoint();
  const isUploading = attachmentStore(({ uploading }) => uploading !== null);
  const hasAttachments = attachmentStore(({ pictures, document }) => pictures.length > 0 || document !== null);
  const menuActions = useMenu(chat, onChooseModel);
  const costHint = useCostHint(chat);
  const { assistant, send } = chat;
  const onSubmit = useSubmit(isReady, draftKey);
  const isBusy = send.isAwaitingAnswer || send.isStreamRunning || isUploading;
  const takesFiles = assistant === null;

  return useMemo(
    () => ({
      placeholder: t('chat:message_placeholder'),
      onSubmit,
      isBusy,
      focusKey: draftKey,
      draftKey,
      hasAttachments: hasAttachments || isUploading,
      attachments: <AttachedFiles />,
      onPaste: takesFiles ? pastePicture : undefined,
      menuActions,
      tools: takesFiles && <AttachButton />,
      costHint: hasRoom && takesFiles ? costHint : undefined,
      hasShortcutHint: hasRoom,
    }),
    [t, onSubmit, isBusy, draftKey, hasAttachments, isUploading, takesFiles, menuActions, costHint, hasRoom],
  );
}
