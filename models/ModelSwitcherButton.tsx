import { useLanguage } from '~/foundation/shell/language';
import { ChevronDownIcon } from '~/foundation/ui/icons/ChevronDownIcon';
import { ModelIcon } from './ModelIcon';
import styles from './ModelSwitcherButton.module.css';
import { getShortChatModelName, useChatModelNames } from './modelNames';

interface ModelSwitcherButtonProps {
  /** The id of the model in use, or the ids of several. */
  models: string | readonly string[];
  /** Shown instead of the chat model's own name. */
  name?: string;
  onOpen: () => void;
}

/**
 * Shows which model will answer, and lets the user choose another one. Uses no component library, because the button
 * appears together with the page.
 */
export function ModelSwitcherButton({ models, name, onOpen }: ModelSwitcherButtonProps) {
  const { t } = useLanguage();
  const { modelNameOf } = useChatModelNames();
  const ids = [models].flat().filter(Boolean);
  const [first, ...others] = ids;
  // Shown for several models, which only chats and pictures can have.
  const hint = ids.map((id) => getShortChatModelName(id, 'image') || modelNameOf(id)).join(', ');
  return (
    <button
      type="button"
      className={styles.button}
      data-test-id="chat_model_switcher_button"
      aria-haspopup="dialog"
      title={ids.length > 1 ? hint : undefined}
      onClick={onOpen}
    >
      {ids.length > 0 && (
        <span className={styles.icons}>
          {ids.map((id) => (
            <ModelIcon key={id} model={id} size={20} />
          ))}
        </span>
      )}
      <span className={styles.name}>{name ?? (first ? modelNameOf(first) : t('common:choose_model'))}</span>
      {others.length > 0 && <span>+{others.length}</span>}
      <ChevronDownIcon size={18} color="currentColor" />
    </button>
  );
}
