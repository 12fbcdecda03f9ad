// The text chat for visitors. It also shows the other controls of the chat page. When the visitor uses one of these,
// the chat asks them to sign up.
import { useMemo, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { ChatLoader } from '~/messages/ChatLoader';
import { ChatView } from '~/messages/ChatView';
import type { AnswerChoice, MessageActions } from '~/messages/chatViewProps';
import { ModelSwitcherButton } from '~/models/ModelSwitcherButton';
import { useChatModelNames } from '~/models/modelNames';
import { ModelPickerModal } from '~/models/picker/ModelPickerModal';
import { CreateImageLink } from './CreateImageLink';
import { freeChatStore } from './freeChatStore';
import { answerLinkQuestion, FREE_CHAT_MODEL, repeatFreeQuestion, sendFreeMessage } from './freeQuestions';
import { DEFAULT_QUESTION_LIMIT } from './freeUsage';
import { LockedAttachButton, LockedPromptButton, LockedVoiceButton } from './LockedButtons';
import { refuseLockedAction } from './signUpGate';
import { useLengthHint } from './useLengthHint';
import { useReportSentMessage } from './useReportSentMessage';
import { FREE_CHAT_DRAFT } from './visitorDrafts';

const EXAMPLES = ['operating_principles', 'short_message_for_airbnb', 'cover_letter_for_the_position', 'travel_plan'];

/**
 * Defined outside the component, so that each render passes the same object to `ChatView`.
 */
const actions: MessageActions = {
  onToggleSpeech: () => refuseLockedAction('try_to_change_voice'),
};

/** The chat in which visitors can ask a text model a few free questions without an account. */
export function FreeTextChat() {
  const { t } = useLanguage();
  const costHint = useLengthHint();
  const { modelNameOf } = useChatModelNames();
  // Called without a selector, so this component renders again on every change of the store, even
  // of fields that it doesn't read here. The memoised values below keep their identity through
  // such renders.
  const { messages, isAwaitingAnswer, error, questionWithLinks } = freeChatStore();
  const [isPickerOpen, setIsPickerOpen] = useState(false);
  // Passes only whether a question is waiting, not the question itself. The answer choices are
  // therefore rebuilt when the waiting starts or ends, but not for each new question object.
  const { submit, repeat, answerChoices } = useQuestions(questionWithLinks !== null);

  // Keeps the same object until a listed dependency changes. A value from the component that is
  // newly used in here must be added to the list, or the composer would go on using an old one.
  const composer = useMemo(
    () => ({
      placeholder: t('chat:message_placeholder'),
      onSubmit: submit,
      isBusy: isAwaitingAnswer,
      focusKey: 'free-chat',
      draftKey: FREE_CHAT_DRAFT,
      tools: (
        <>
          <LockedVoiceButton />
          <LockedAttachButton />
        </>
      ),
      costHint,
    }),
    [t, submit, isAwaitingAnswer, costHint],
  );

  // Picking a model in the dialog doesn't change the selection, which stays at `FREE_CHAT_MODEL`.
  // The pick only goes to `refuseLockedAction`, with the model's id in the name: a pick of `abc`
  // gives `try_to_change_abc_model`. The link for creating images is there only while the chat has
  // no messages.
  return (
    <>
      <ChatView
        messages={messages}
        isLoading={isAwaitingAnswer}
        error={error}
        onRepeatRequest={repeat}
        displayedUsername={t('free_chat:anonymous_name')}
        modelNameOf={modelNameOf}
        // No answer may have a button that runs Python, because the service runs code only for signed-in users.
        isReadOnly
        panel={{
          modelSwitcher: <ModelSwitcherButton models={FREE_CHAT_MODEL} onOpen={() => setIsPickerOpen(true)} />,
          prompts: <LockedPromptButton />,
        }}
        placeholder={<Greeting />}
        questions={EXAMPLES}
        loader={<ChatLoader isLoading={isAwaitingAnswer} error={error} isAwaitingChoice={questionWithLinks !== null} />}
        answerChoices={answerChoices}
        actions={actions}
        onSubmit={submit}
        composer={composer}
        aboveComposer={messages.length === 0 && <CreateImageLink />}
      />
      <ModelPickerModal
        isOpen={isPickerOpen}
        onClose={() => setIsPickerOpen(false)}
        kind="chat"
        selected={[FREE_CHAT_MODEL]}
        onPick={([model]) => refuseLockedAction(`try_to_change_${model}_model`)}
        hasPrices={false}
        warnsOfCost={false}
        title={t('common:selecting_chat_model')}
      />
    </>
  );
}

/**
 * Builds the functions that send questions, each of which also reports the sent message, and the
 * choices offered with an answer. They share one memo because the choices call `submit`, and the
 * composer's memo in `FreeTextChat` depends on a `submit` that stays the same between renders.
 */
function useQuestions(isAskedForLinks: boolean) {
  const { t } = useLanguage();
  const reportSent = useReportSentMessage();

  return useMemo(() => {
    const report = () => reportSent({ type: 'answer', model: FREE_CHAT_MODEL });
    // Reports only if `sendFreeMessage` gives a truthy result. A message for which it gives a
    // falsy one isn't counted as sent.
    const submit = async (text: string) => {
      if (await sendFreeMessage(text)) report();
    };
    // Unlike `submit`, this ignores the result: the report follows as soon as the promise is
    // fulfilled.
    const repeat = () => void repeatFreeQuestion().then(report);
    // Takes two calls: the first, made while the list is built, fixes the consent, and the second
    // runs when the visitor chooses. With a single function, the question would be answered during
    // rendering.
    const answerFor = (consent: boolean) => () => void answerLinkQuestion(consent).then(report);
    // The translated label serves both as the text of the choice and as the question that is sent,
    // so a change to the translation also changes what the model is asked.
    const follow = (label: string) => ({ label, onChoose: () => void submit(label) });
    // While a question waits for the decision about its links, the choices settle that decision.
    // Otherwise they are ready-made follow-up questions.
    const answerChoices: AnswerChoice[] = isAskedForLinks
      ? [
          { label: t('chat:yes'), onChoose: answerFor(true) },
          { label: t('common:skip'), onChoose: answerFor(false) },
        ]
      : [follow(t('chat:rephrase_answer')), follow(t('chat:continue_answer'))];
    return { submit, repeat, answerChoices };
  }, [isAskedForLinks, reportSent, t]);
}

/**
 * Tells how many questions are free. Takes up its room from the start, and becomes visible when the number is known.
 */
function Greeting() {
  const { t } = useLanguage();
  // The selector limits new renders to changes of `usage`, so new messages alone don't render the
  // greeting again.
  const usage = freeChatStore((state) => state.usage);
  return (
    <span style={{ visibility: usage ? undefined : 'hidden' }}>
      {t('free_chat:greet', { max_messages: usage?.max ?? DEFAULT_QUESTION_LIMIT })}
    </span>
  );
}
