import { useLanguage } from '~/foundation/shell/language';
import { ChevronDownIcon } from '~/foundation/ui/icons/ChevronDownIcon';
import { ModelIcon } from './ModelIcon';
import styles from './ModelSwitcherButton.module.css';
import { getShortChatModelName, useChatModelNames } from './modelNames';

interface ModelSwitcherButtonProps {
  /** The id of the model in use, or the ids of several. */
  models: string | readonly string[];
  /** The text on the button. If it is missing, the button shows the first model's name, which must be a chat model. */
  name?: string;
  onOpen: () => void;
}

/**
 * Shows which model is chosen, and lets the user choose another one. Uses no component library, because the button
 * appears together with the page.
 */
export function ModelSwitcherButton({ models, name, onOpen }: ModelSwitcherButtonProps) {
  const { t } = useLanguage();
  const { modelNameOf } = useChatModelNames();
  const ids = [models].flat().filter(Boolean);
  const [first = '', ...others] = ids;
  // Only pictures can have several models.
  const hint = ids.map((id) => getShortChatModelName(id, 'image') || id).join(', ');
  return (
    <button
      type="button"
      className={styles.button}
      data-test-id="chat_model_switcher_button"
      aria-haspopup="dialog"
      title={others.length > 0 ? hint : undefined}
      onClick={onOpen}
    >
      {first && others.length === 0 && (
        <span className={styles.icon}>
          <ModelIcon model={first} size={20} />
        </span>
      )}
      <span className={styles.name}>{name ?? (first ? modelNameOf(first) : t('common:choose_model'))}</span>
      <ChevronDownIcon size={18} color="currentColor" />
    </button>
  );
}
