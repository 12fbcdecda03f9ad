// Builds the props of the composer. They stay the same while an answer grows, so that the composer isn't rendered
// again.
import { useMediaQuery } from '@mantine/hooks';
import { useCallback, useEffect, useMemo, useRef } from 'react';
import { AttachedFiles } from '~/attachments/AttachedFiles';
import { hasAttachments, isAttaching, pastePicture, useAttachments } from '~/attachments/attachments';
import { trackGtagEvent } from '~/foundation/shell/analytics/analytics';
import { useLanguage } from '~/foundation/shell/language';
import { useIsNarrow } from '~/foundation/ui/screen';
import { useLayout } from '~/frame/layout/layoutContext';
import type { ComposerProps, InputMenuItem } from '~/messages/chatViewProps';
import { clearComposer, focusComposer, prependToDraft, readDraft } from '~/messages/composer/composerDraft';
import { ModelIcon } from '~/models/ModelIcon';
import { useChatModelNames } from '~/models/modelNames';
import { DictationButton } from '~/voice/DictationButton';
import { RealtimeVoiceButton } from '~/voice/RealtimeVoiceButton';
import type { VoiceDialogName } from '~/voice/VoiceDialogs';
import { resetAssistantChat } from '../assistants/resetAssistantChat';
import { openChat } from '../chatAddress';
import { isBusy } from '../chatStore';
import type { ChatTab } from '../chatTab';
import { composerKeyOf, resumeEdit } from '../conversation/editQuestion';
import { AttachControl } from '../integrations/AttachControl';
import { openNewChat } from '../openNewChat';
import type { Chat } from '../types';
import { useCostHint } from './useCostHint';

/**
 * On screens this wide, the choice of the model, the tabs (such as the studio), the link to a new chat and the news are
 * visible beside the chat, so the menu of the composer leaves them out.
 */
export const WIDE_SCREEN = '(min-width: 1430px)';

interface ComposerOptions {
  onSubmit: (text: string) => void;
  isReady: boolean;
  /** The page is still loading the chat, so nothing can be typed. */
  isMissing: boolean;
  draftKey: string;
  onChooseModel: () => void;
  /** The tabs beside the chats, for example the studio. */
  tabs: readonly ChatTab[];
  onOpenVoice: (name: VoiceDialogName) => void;
  /** The list of chats isn't visible beside the chat, so the composer tells which keys open a new chat. */
  isListHidden: boolean;
}

/**
 * Returns a function that sends a text. Until the chats have loaded, the text stays in the composer. After that it is
 * sent automatically, unless the user has changed it.
 */
function useSubmit({ isReady, draftKey, onSubmit: submit }: ComposerOptions): (text: string) => void {
  const early = useRef<string>(undefined);

  useEffect(() => {
    const text = early.current;
    if (!isReady || text === undefined) return;
    early.current = undefined;
    if (readDraft(draftKey) !== text) return;
    clearComposer(draftKey);
    submit(text);
  }, [isReady, draftKey, submit]);

  const holdBack = useCallback(
    (text: string) => {
      early.current = text;
      prependToDraft(text, draftKey);
    },
    [draftKey],
  );

  return isReady ? submit : holdBack;
}

function useMenu(chat: Chat, { tabs, onChooseModel }: ComposerOptions): InputMenuItem[] {
  const { t } = useLanguage();
  const { openNews } = useLayout();
  const { modelNameOf } = useChatModelNames();
  const isWide = useMediaQuery(WIDE_SCREEN);
  const { key, model } = chat;
  const modelName = modelNameOf(model);
  const hasAssistant = chat.assistant !== null;
  const isAnswering = isBusy(chat) || chat.isSaving;

  return useMemo(() => {
    const showNews = () => {
      openNews.onOpen();
      trackGtagEvent('click', 'chat_blog', 'show_news_blogs_mobile', 1);
    };
    const items: InputMenuItem[] = [];
    if (!isWide) {
      if (!hasAssistant) {
        const icon = <ModelIcon model={model} size={20} />;
        items.push({ title: modelName, icon, testId: 'model_select', onClick: onChooseModel });
      }
      for (const tab of tabs) {
        items.push({ title: tab.titleIn(t), testId: tab.testId, onClick: () => openChat({ chatId: tab.id }) });
      }
      items.push({ title: t('chat:new_chat'), testId: 'chat:new_chat', onClick: () => openNewChat() });
      items.push({ title: t('chat:news'), testId: 'news', onClick: showNews });
    }
    if (hasAssistant)
      items.push({
        title: t('chat:clear_chat'),
        testId: 'clear_chat',
        onClick: () => {
          void resetAssistantChat(key);
          focusComposer();
        },
        isLoading: isAnswering,
      });
    return items;
  }, [isWide, key, hasAssistant, isAnswering, model, modelName, tabs, onChooseModel, openNews, t]);
}

/** Returns the props for the composer of a chat, such as its menu and the function that sends. */
export function useComposer(chat: Chat, options: ComposerOptions): ComposerProps {
  const { draftKey, isMissing, onOpenVoice, isListHidden } = options;
  const textKey = options.isReady ? composerKeyOf(chat) : draftKey;
  const { t } = useLanguage();
  const hasRoom = !useIsNarrow();
  const attached = useAttachments(textKey);
  const isUploading = isAttaching(attached);
  const hasFiles = hasAttachments(attached) || isUploading;
  const menuActions = useMenu(chat, options);
  const costHint = useCostHint(chat, textKey);
  const { key, hasLoadedMessages, assistant } = chat;
  useEffect(() => {
    if (hasLoadedMessages) void resumeEdit(key);
  }, [key, hasLoadedMessages]);
  const onSubmit = useSubmit(options);
  // An assistant's chat takes no message while it is being cleared. `isSaving` also stands for changes such as a new
  // title, but they take only a moment.
  const isBarred = isBusy(chat) || isUploading || (assistant !== null && chat.isSaving);
  const hasTools = assistant === null;

  return useMemo(
    () => ({
      placeholder: t('chat:message_placeholder'),
      onSubmit,
      isBusy: isBarred,
      isInert: isMissing,
      // When the chat is there, this value changes, and the composer takes the focus.
      focusKey: isMissing ? undefined : textKey,
      draftKey: textKey,
      hasAttachments: hasFiles,
      attachments: <AttachedFiles draftKey={textKey} />,
      onPaste: (event) => pastePicture(textKey, event),
      menuActions,
      tools: hasTools && (
        <>
          <RealtimeVoiceButton onOpen={() => onOpenVoice('realtime')} />
          <DictationButton onOpen={() => onOpenVoice('dictation')} />
          <AttachControl draftKey={textKey} />
        </>
      ),
      costHint: hasRoom ? costHint : undefined,
      hasShortcutHint: hasRoom && isListHidden,
    }),
    [
      t,
      onSubmit,
      isBarred,
      isMissing,
      textKey,
      hasFiles,
      hasTools,
      menuActions,
      costHint,
      hasRoom,
      isListHidden,
      onOpenVoice,
    ],
  );
}
