/*
 * Shows the given models as a list of buttons in a dialog, under the name and icon of their common
 * maker. It keeps no state: the caller decides what is listed, which item is active and whether
 * the dialog is open.
 */
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { ModelIcon } from './ModelIcon';
import styles from './ModelSectionsModal.module.css';
import type { ModelMenuItem } from './modelMenus';

/** All models in the short menus come from this maker. */
const MAKER = 'OpenAI';

interface ModelSectionsModalProps {
  isOpen: boolean;
  onClose: () => void;
  /**
   * The model ids serve as React keys, so each id may occur only once.
   */
  items: ModelMenuItem[];
  onPick: (model: string) => void;
}

/** A short menu of models, for assistants and realtime calls. */
export function ModelSectionsModal({ isOpen, onClose, items, onPick }: ModelSectionsModalProps) {
  // For inactive items, `data-autofocus` must be undefined: React would write false into a data
  // attribute as the text "false", and the attribute would still be there.
  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      size="xl"
      title={
        <span className={styles.maker}>
          <ModelIcon maker={MAKER} size={28} />
          {MAKER}
        </span>
      }
      body={
        <div className={styles.models}>
          {items.map(({ model, title, description, isActive }) => (
            <button
              key={model}
              type="button"
              className={styles.model}
              aria-pressed={isActive}
              data-autofocus={isActive || undefined}
              data-test-id={`model_switcher_${model}`}
              onClick={() => {
                // Clicking the active model reports it again.
                onPick(model);
                onClose();
              }}
            >
              <b>
                <ModelIcon maker={MAKER} size={20} />
                {title}
              </b>
              {description}
            </button>
          ))}
        </div>
      }
    />
  );
}
