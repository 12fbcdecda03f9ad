/*
 * Asks for a yes or no before an expensive chat model is used. The model in question decides which
 * two cheaper ones are named, and all three names go into the translated title. A yes passes the
 * model to `onConfirm` and then calls `onClose`; a no calls `onClose` alone, so the caller hears
 * of no choice.
 */
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { AppModal, DialogMessage } from '~/foundation/ui/controls/AppModal';
import { CheckmarkIcon } from '~/foundation/ui/icons/CheckmarkIcon';
import styles from './ExpensiveModelWarningModal.module.css';
import { type ChatModelId, chatModels } from './modelIds';
import { modelNameOf } from './modelNames';

interface ExpensiveModelWarningModalProps {
  isOpen: boolean;
  onClose: () => void;
  onConfirm: (model: string) => void;
  /**
   * While this is missing or empty, nothing is rendered, even if `isOpen` is true.
   */
  model?: string;
}

/** Returns the two cheaper models that the warning recommends. */
const cheaperThan = (model: string): [ChatModelId, ChatModelId] =>
  model === 'o3-pro' ? ['gpt-5.1', 'o4-mini'] : ['claude-3-sonnet', 'claude-3-sonnet-high'];

/** Asks the user to confirm an expensive chat model, and names two cheaper ones. */
export function ExpensiveModelWarningModal(props: ExpensiveModelWarningModalProps) {
  const { isOpen, onClose, onConfirm, model } = props;
  const { t } = useLanguage();
  if (!model) return null;

  // The return type admits only keys of `chatModels`, so the lookups below can't miss. Index 0 is
  // the short name without marks: 'o3-pro' gives 'GPT-5.1' and 'o4-mini', while other models give
  // 'Claude Sonnet 4.5' and 'Claude Sonnet High 4.5'.
  const [first, second] = cheaperThan(model);
  const names = {
    model: modelNameOf(model),
    first_cheap_model: chatModels[first][0],
    second_cheap_model: chatModels[second][0],
  };

  // Takes the id as a parameter, because the check for a missing `model` above doesn't narrow its
  // type inside a function declaration.
  function confirm(confirmed: string) {
    onConfirm(confirmed);
    onClose();
  }

  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      size="lg"
      title={t('common:warning')}
      body={
        <div className={styles.warning}>
          <DialogMessage>
            <p>{t('common:warning_expensive_model_title', names)}</p>
            <p>{t('common:warning_expensive_model_ask')}</p>
          </DialogMessage>
          <div className={styles.buttons}>
            <AppButton
              bg="var(--red500)"
              color="var(--neutral-0)"
              miw={80}
              rightSection={<CheckmarkIcon size={18} color="currentColor" />}
              data-test-id="o1_modal_yes"
              onClick={() => confirm(model)}
            >
              {t('common:yes')}
            </AppButton>
            <AppButton bg="var(--buttonPrimary)" color="var(--neutral-0)" miw={80} onClick={onClose}>
              {t('common:no')}
            </AppButton>
          </div>
        </div>
      }
    />
  );
}
