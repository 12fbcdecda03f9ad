// The view of a chat: controls, messages and composer. Every screen with a chat uses it, and passes the data as props.
import { useMemo } from 'react';
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { useAppType } from '~/foundation/shell/appType';
import { useLanguage } from '~/foundation/shell/language';
import { useUserBusyWhile } from '~/foundation/ui/controls/userBusy';
import { AnswerChoices } from './AnswerChoices';
import { ChatPlaceholder } from './ChatPlaceholder';
import styles from './ChatView.module.css';
import { ControlPanel } from './ControlPanel';
import type { ChatViewProps, MessageActions } from './chatViewProps';
import { Composer } from './composer/Composer';
import { insertPrompt } from './composer/composerDraft';
import { MessageList } from './MessageList';
import { MessagesSkeleton } from './MessagesSkeleton';
import { ChangesBlockedContext } from './message/changesBlocked';
import type { CommonMessageProps } from './message/commonMessageProps';
import { ChatErrorBox } from './message/ErrorPanels';
import { messageKindInTextChat } from './messageKinds';
import { SidebarHandle } from './SidebarHandle';
import { SuggestedQuestions } from './SuggestedQuestions';
import type { ChatMessage } from './types';

/**
 * Applies where the chat has the page to itself.
 */
const COLLAPSE_TEXT_LIMIT = 800;
/** Used where several chats share the page. */
const COLLAPSE_TEXT_LIMIT_SHORT = 200;

/** Shows a whole chat: the controls, the messages and the composer. */
export function ChatView(props: ChatViewProps) {
  const { messages, isLoading, isLoadingMessages = false, isStreamRunning = false, error, user } = props;
  const { answerChoices = [], composer, isDeleting = false } = props;
  const { isNewVariant } = useUrlVariant();
  const { appType } = useAppType();
  const commonProps = useCommonMessageProps(props);
  // Covers both phases of a reply: the wait for it, and the stream that may go on after
  // `isLoading` has ended.
  useUserBusyWhile(isLoading || isStreamRunning);
  const last = messages.at(-1);
  // An empty array alone doesn't make the chat empty. With no messages and `isLoadingMessages`
  // set, this is false, so the skeleton appears and the greeting and suggested questions don't
  // flash up before the messages arrive.
  const isEmpty = messages.length === 0 && !isLoadingMessages;
  // The buttons reply to a finished answer, so they stay hidden under a question, a failed answer
  // or a running stream. The model's own suggestions in `last.buttons` depend on this too: without
  // any `answerChoices`, they aren't shown either.
  const hasChoices = answerChoices.length > 0 && last?.isAssistant && !last.error && !isStreamRunning;

  // The blocked state travels through a context and not through `commonProps`, so the start or end
  // of a stream doesn't replace the memoized object that the messages receive. The `key` gives
  // each chat a fresh list, because scroll position, drawn chunks and the new message sign are
  // state of the list. While messages load, the list gets `NO_MESSAGES`, so messages still in the
  // props don't stand below the skeleton. An error in an empty chat hides the suggested questions
  // but leaves the greeting.
  return (
    <div className={styles.view} data-variant={isNewVariant ? 'new' : undefined}>
      {props.onOpenSidebar && <SidebarHandle onOpen={props.onOpenSidebar} />}
      <ControlPanel {...props.panel} isBesideHandle={props.onOpenSidebar !== undefined} />
      <ChangesBlockedContext value={isLoading || isStreamRunning || isDeleting}>
        <MessageList
          key={props.chatKey}
          messages={isLoadingMessages ? NO_MESSAGES : messages}
          commonProps={commonProps}
          composerKey={composer?.draftKey}
          isStreamRunning={isStreamRunning}
          isDeleting={isDeleting}
          isWithoutComposer={!composer}
          isEmpty={isEmpty}
          opensAtStart={isEmpty && !error && !isLoading && !props.opensAtEnd}
          before={
            <>
              {isLoadingMessages && <MessagesSkeleton />}
              {isEmpty && props.placeholder && (
                <ChatPlaceholder isDelayed={props.isPlaceholderDelayed}>{props.placeholder}</ChatPlaceholder>
              )}
            </>
          }
        >
          {hasChoices && (
            <AnswerChoices
              suggestions={last.buttons}
              onSuggestion={props.onSubmit}
              choices={answerChoices}
              composerKey={composer?.draftKey}
            />
          )}
          {props.loader}
          <ChatErrorBox
            error={error}
            isSignedIn={Boolean(user?.id)}
            hasRequestsLeft={Boolean(user?.subscription?.leftAnswersCount)}
            canPay={props.canPay}
            onRepeat={props.onRepeatRequest}
          />
          {isEmpty && !error && (
            <SuggestedQuestions
              questions={props.questions}
              onChoose={(prompt) => insertPrompt(prompt, composer?.draftKey)}
            />
          )}
        </MessageList>
      </ChangesBlockedContext>
      {composer && (
        <div className={styles.composer} data-in-telegram={appType === 'webapp' || undefined}>
          {props.aboveComposer}
          <Composer fieldId={commonProps.isOneOfSeveralChats ? undefined : 'main-chat'} {...composer} />
          {props.isDragActive && !isLoading && <DropPlace />}
        </div>
      )}
    </div>
  );
}

/**
 * One constant array, because the list compares arrays by identity: a new `[]` on each render
 * would make it cut its chunks and run its layout effect again.
 */
const NO_MESSAGES: ChatMessage[] = [];
/**
 * A default of `{}` written in the destructuring would be a new object on each render and defeat
 * the `useMemo` below.
 */
const NO_ACTIONS: MessageActions = {};

/**
 * Gathers what is the same for all messages of the chat into one object that keeps its identity
 * until a field changes. This works only if the caller passes stable `kindOf`, `modelNameOf`,
 * `actions` and `onRunHtml`: an inline function would create a new object on each render, and with
 * it new props for every chunk.
 */
function useCommonMessageProps(props: ChatViewProps): CommonMessageProps {
  const {
    kindOf = messageKindInTextChat,
    modelNameOf,
    user,
    isReadOnly = false,
    isOneOfSeveralChats = false,
    actions = NO_ACTIONS,
    onRunHtml,
  } = props;
  const collapseTextLimit = isOneOfSeveralChats ? COLLAPSE_TEXT_LIMIT_SHORT : COLLAPSE_TEXT_LIMIT;
  const { t } = useLanguage();
  // `||` also replaces an empty name with the translated word, which `??` would not.
  const userName = props.displayedUsername || t('common:you');
  // The picture and the sign-in state are read out of `user` here, so a new `user` object with the
  // same id and avatar leaves the memoized props unchanged.
  const userPicture = user?.avatar;
  const isSignedIn = Boolean(user?.id);

  // Each field stands in the object and again in the dependency list. A field added only to the
  // object would keep its old value until another one changes.
  return useMemo(
    () => ({
      kindOf,
      modelNameOf,
      userName,
      userPicture,
      collapseTextLimit,
      isReadOnly,
      isSignedIn,
      isOneOfSeveralChats,
      actions,
      onRunHtml,
    }),
    [
      kindOf,
      modelNameOf,
      userName,
      userPicture,
      collapseTextLimit,
      isReadOnly,
      isSignedIn,
      isOneOfSeveralChats,
      actions,
      onRunHtml,
    ],
  );
}

/**
 * A hint that the user can drop files, shown while they drag them over the chat. It covers the composer instead of
 * replacing it, so that the composer keeps its text.
 */
function DropPlace() {
  // Only displays the text and handles no drop itself. It is rendered inside the composer's box,
  // so a chat without a composer never shows it, and neither does one that is loading.
  const { t } = useLanguage();
  return <div className={styles.dropPlace}>{t('chat:you_can_drop')}</div>;
}
