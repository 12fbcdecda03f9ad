/*
 * Shows the question field for several models until the first pane exists, then hands what is
 * typed there to that pane and disappears. Sending calls askModels, which sets isBeginning in the
 * pane store; meanwhile the asked question replaces the list of models. When the parent passes the
 * first pane's key, a layout effect moves the draft, and the view renders nothing from then on. If
 * the key goes away again, the view returns.
 */
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { loadFormulaRenderer } from '~/messages/answer/formulas/formulaRenderer';
import { ChatLoader } from '~/messages/ChatLoader';
import { ChatView } from '~/messages/ChatView';
import { Composer } from '~/messages/composer/Composer';
import { clearComposer, prependToDraft, readDraft, shownComposerStore } from '~/messages/composer/composerDraft';
import { ChatErrorBox } from '~/messages/message/ErrorPanels';
import { ModelSwitcherButton } from '~/models/ModelSwitcherButton';
import { MULTI_MODEL_QUESTION_KEY } from '../chatKeys';
import { createMessage } from '../newMessage';
import { questionsUnderWayStore } from '../questions/questionsUnderWay';
import styles from './FirstQuestion.module.css';
import { askModels, MAX_TEXT_MODELS, modelPaneStore } from './modelPanes';

interface FirstQuestionProps {
  models: readonly string[];
  folderId: number;
  onChooseModels: () => void;
  /** The chat key of the first pane, once there is one. */
  paneKey?: string;
}

/**
 * The first view of the dialog for several models: the chosen models, and the field for the question to all of them.
 */
export function FirstQuestion({ models, folderId, onChooseModels, paneKey }: FirstQuestionProps) {
  const { t } = useLanguage();
  const { isBeginning, sessionRefusal } = modelPaneStore();
  const { place, isDone, ...composition } = useMoveDraftToPane(paneKey);
  useEffect(loadFormulaRenderer, []);

  // Must stay below the hooks, because React needs the same hooks in each rendering.
  if (isDone) return null;
  return (
    <div ref={place} className={styles.start} data-beside-panes={paneKey && true} {...composition}>
      {!paneKey &&
        (isBeginning ? (
          <AskedQuestion />
        ) : (
          <ul className={styles.models} aria-label={t('common:models_description', { countMax: MAX_TEXT_MODELS })}>
            {models.map((model) => (
              <li key={model}>
                <ModelSwitcherButton models={model} onOpen={onChooseModels} />
              </li>
            ))}
          </ul>
        ))}
      <ChatErrorBox error={sessionRefusal} isSignedIn hasRequestsLeft />
      <Composer
        placeholder={t('chat:message_placeholder')}
        onSubmit={(text) => void askModels(text, models, folderId)}
        isBusy={isBeginning}
        focusKey={MULTI_MODEL_QUESTION_KEY}
        draftKey={MULTI_MODEL_QUESTION_KEY}
      />
    </div>
  );
}

/** Shows the question until the chats for it are created. */
function AskedQuestion() {
  const { user, displayedUsername } = useUserContext();
  const asked = questionsUnderWayStore((questions) => questions[MULTI_MODEL_QUESTION_KEY]?.at(-1));
  // Without the memo, each rendering would create a new message object with a new time. The id is
  // that of the asked question, which replaces the random one.
  const messages = useMemo(
    () => (asked ? [createMessage({ id: asked.id, text: asked.text, isAssistant: false })] : []),
    [asked],
  );
  return (
    <ChatView
      messages={messages}
      isLoading
      loader={<ChatLoader isLoading />}
      user={user}
      displayedUsername={displayedUsername}
      isOneOfSeveralChats
      onSubmit={() => {}}
    />
  );
}

/**
 * Moves what the user has typed to the first pane, once the chats for the panes are created. If an input method is
 * composing a word then, waits until the word is complete.
 */
function useMoveDraftToPane(paneKey: string | undefined) {
  const place = useRef<HTMLDivElement>(null);
  const [isComposing, setIsComposing] = useState(false);
  const [isDone, setIsDone] = useState(false);

  // A layout effect runs before the browser paints, and so does the rendering that its state
  // change causes, so the old field isn't seen beside the pane once the draft has moved. Later
  // changes of the key, for example when the first pane is closed, move nothing, because the
  // element is gone by then and the ref is null.
  useLayoutEffect(() => {
    const isOver = paneKey !== undefined && !isComposing;
    if (isOver && place.current) moveDraftToPane(place.current, paneKey);
    setIsDone(isOver);
  }, [paneKey, isComposing]);

  return {
    place,
    isDone,
    // Composition events bubble, so handlers on the surrounding element also get those of the text
    // field inside it.
    onCompositionStart: () => setIsComposing(true),
    onCompositionEnd: () => setIsComposing(false),
  };
}

function moveDraftToPane(start: HTMLElement, paneKey: string): void {
  const field = start.querySelector('textarea');
  // Read before the draft is cleared, because clearing the field would lose the selection.
  const { selectionStart = 0, selectionEnd = 0 } = field ?? {};
  const isWriting = field === document.activeElement;
  // The moved text goes in front of the pane's own draft, so the offsets still fit: a cursor at 3
  // in "Hi there" is at 3 afterwards, too.
  prependToDraft(readDraft(MULTI_MODEL_QUESTION_KEY), paneKey);
  clearComposer(MULTI_MODEL_QUESTION_KEY);
  // Someone who is busy elsewhere on the page keeps their focus.
  if (!isWriting) return;
  shownComposerStore
    .getState()
    .composers.find(({ draftKey }) => draftKey === paneKey)
    ?.focus();
  // Relies on the focus call above, which makes the pane's field the active element.
  (document.activeElement as HTMLTextAreaElement).setSelectionRange(selectionStart, selectionEnd);
}
