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

const modelKindOf = (kind: DefaultModelKind) => (kind === 'imageEdit' ? 'image' : kind);

interface DefaultModelRowProps {
  kind: DefaultModelKind;
  /** Called as soon as the user has chosen a model. `saving` resolves when the model is saved, or can't be saved. */
  onPicked?: (model: string, saving: Promise<boolean>) => void;
}

/** Lets the user choose the default model for chats, pictures or films. A choice is saved at once. */
export function DefaultModelRow({ kind, onPicked }: DefaultModelRowProps) {
  const [isPicking, setIsPicking] = useState(false);
  return (
    <>
      <DefaultModelButton kind={kind} onOpen={() => setIsPicking(true)} />
      <DefaultModelPicker kind={kind} isOpen={isPicking} onClose={() => setIsPicking(false)} onPicked={onPicked} />
    </>
  );
}

interface DefaultModelButtonProps {
  kind: DefaultModelKind;
  title?: string;
  /**
   * The model that is shown until the user has chosen one. A row with this property also shows the model's icon, and
   * the title that the service gives the model.
   */
  fallbackModel?: string;
  onOpen: () => void;
}

/** Shows a default model below its heading. A click opens the picker, which the caller renders. */
export function DefaultModelButton({ kind, title, fallbackModel = '', onOpen }: DefaultModelButtonProps) {
  const { t } = useLanguage();
  const model = userStore(({ user }) => defaultModelOf(user, kind)) || fallbackModel;
  const modelKind = modelKindOf(kind);
  const listedTitle = useListedModelTitle(model, modelKind);
  const shortName = getShortChatModelName(model, modelKind);
  const headingId = useId();
  const buttonId = useId();

  return (
    <section className={styles.row}>
      <h3 id={headingId}>{title ?? t('common:model_label_is_default')}</h3>
      <button
        id={buttonId}
        type="button"
        aria-haspopup="dialog"
        aria-labelledby={`${headingId} ${buttonId}`}
        onClick={onOpen}
      >
        {fallbackModel && <ModelIcon model={model} size={24} />}
        <span>{(fallbackModel && listedTitle) || shortName || listedTitle || model}</span>
        <ChevronDownIcon size={20} />
      </button>
    </section>
  );
}

interface DefaultModelPickerProps extends DefaultModelRowProps {
  isOpen: boolean;
  onClose: () => void;
  /** The selected model until the user has chosen a default model. */
  fallbackModel?: string;
  /** Returns false for models that the picker must leave out, for example because they can't edit pictures. */
  isOffered?: (model: ModelInfo) => boolean;
}

/** The dialog in which the user chooses a default model. */
export function DefaultModelPicker(props: DefaultModelPickerProps) {
  const { kind, isOpen, onClose, fallbackModel = '', isOffered, onPicked } = props;
  const model = userStore(({ user }) => defaultModelOf(user, kind)) || fallbackModel;

  const pick = ([picked = '']: string[]) => {
    const saving = saveDefaultModel(kind, picked);
    onPicked?.(picked, saving);
  };

  return (
    <ModelPickerModal
      isOpen={isOpen}
      onClose={onClose}
      kind={modelKindOf(kind)}
      isOffered={isOffered}
      selected={[model]}
      onPick={pick}
      warnsOfCost={false}
    />
  );
}
