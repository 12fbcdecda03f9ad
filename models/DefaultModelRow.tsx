import { useId, useState } from 'react';
import type { ModelInfo } from '~/foundation/api/types';
import { useLanguage } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { ChevronDownIcon } from '~/foundation/ui/icons/ChevronDownIcon';
import styles from './DefaultModelRow.module.css';
import { type DefaultModelKind, defaultModelOf, saveDefaultModel } from './defaultModel';
import { ModelIcon } from './ModelIcon';
import { getShortChatModelName } from './modelNames';
import { ModelPickerModal } from './picker/ModelPickerModal';
import { useListedModelTitle } from './useListedModelTitle';

interface DefaultModelRowProps {
  kind: DefaultModelKind;
  title?: string;
  subtitle?: string;
  /**
   * The model that is shown until the user has chosen one. A row with this property also shows the model's icon, and
   * the title that the service gives the model.
   */
  fallbackModel?: string;
  /** Returns false for models that the picker must leave out, for example because they can't edit pictures. */
  isOffered?: (model: ModelInfo) => boolean;
  /** Called with the model as soon as the user has chosen it. */
  onPicked?: (model: string) => void;
  /** Called with the model once the choice is saved. */
  onSaved?: (model: string) => void;
}

/** Lets the user choose the default model for chats, pictures, picture edits or films. A choice is saved at once. */
export function DefaultModelRow(props: DefaultModelRowProps) {
  const { kind, title, subtitle, fallbackModel = '', isOffered, onPicked, onSaved } = props;
  const { t } = useLanguage();
  const model = userStore(({ user }) => defaultModelOf(user, kind)) || fallbackModel;
  const modelKind = kind === 'imageEdit' ? 'image' : kind;
  const listedTitle = useListedModelTitle(model, modelKind);
  const shortName = getShortChatModelName(model, modelKind);
  const [isPicking, setIsPicking] = useState(false);
  const headingId = useId();
  const buttonId = useId();

  async function save([picked = '']: string[]) {
    onPicked?.(picked);
    if (await saveDefaultModel(kind, picked)) onSaved?.(picked);
  }

  return (
    <section className={styles.row}>
      <h3 id={headingId}>{title ?? t('common:model_label_is_default')}</h3>
      {subtitle && <p>{subtitle}</p>}
      <button
        id={buttonId}
        type="button"
        aria-haspopup="dialog"
        aria-labelledby={`${headingId} ${buttonId}`}
        onClick={() => setIsPicking(true)}
      >
        {fallbackModel && <ModelIcon model={model} size={24} />}
        <span>{(fallbackModel && listedTitle) || shortName || listedTitle || model}</span>
        <ChevronDownIcon size={20} />
      </button>
      <ModelPickerModal
        isOpen={isPicking}
        onClose={() => setIsPicking(false)}
        kind={modelKind}
        isOffered={isOffered}
        selected={[model]}
        onPick={save}
        warnsOfCost={false}
      />
    </section>
  );
}
