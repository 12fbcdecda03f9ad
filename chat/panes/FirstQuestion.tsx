import { useEffect } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { prepareFormulas } from '~/messages/answer/formulas/formulaRenderer';
import { Composer } from '~/messages/composer/Composer';
import { ChatErrorBox } from '~/messages/message/ErrorPanels';
import { ModelSwitcherButton } from '~/models/ModelSwitcherButton';
import { FIRST_QUESTION_KEY } from '../chatKeys';
import styles from './FirstQuestion.module.css';
import { askModels, MAX_TEXT_MODELS, modelPaneStore } from './modelPanes';

interface FirstQuestionProps {
  models: readonly string[];
  folderId: number;
  onChooseModels: () => void;
}

/** The window's start: who will answer, and the question for all of them. */
export function FirstQuestion({ models, folderId, onChooseModels }: FirstQuestionProps) {
  const { t } = useLanguage();
  const { isBeginning, sessionRefusal } = modelPaneStore();
  useEffect(prepareFormulas, []);

  return (
    <div className={styles.start}>
      <ul className={styles.models} aria-label={t('common:models_description', { countMax: MAX_TEXT_MODELS })}>
        {models.map((model) => (
          <li key={model}>
            <ModelSwitcherButton models={model} onOpen={onChooseModels} />
          </li>
        ))}
      </ul>
      <ChatErrorBox error={sessionRefusal} isSignedIn hasRequestsLeft />
      <Composer
        placeholder={t('chat:message_placeholder')}
        onSubmit={(text) => void askModels(text, models, folderId)}
        isBusy={isBeginning}
        focusKey={FIRST_QUESTION_KEY}
        draftKey={FIRST_QUESTION_KEY}
      />
    </div>
  );
}
