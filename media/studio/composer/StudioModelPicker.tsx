import { useLanguage } from '~/foundation/shell/language';
import { ModelPickerModal } from '~/models/picker/ModelPickerModal';
import { capableModelFilters, chooseModels, MAX_IMAGE_MODELS } from './imageModelSelection';
import { draftOptionsStore } from './studioDraft';
import { useStudioModels } from './useStudioModels';

interface StudioModelPickerProps {
  isOpen: boolean;
  onClose: () => void;
}

/** Lets the user choose among the models that can make the next picture or film. */
export function StudioModelPicker({ isOpen, onClose }: StudioModelPickerProps) {
  const { t } = useLanguage();
  const { kind, models } = useStudioModels();
  const frame = { isOpen, onClose, selected: models, title: t('common:selecting_chat_model') };
  if (kind === 'video') {
    return (
      <ModelPickerModal {...frame} kind="video" onPick={([videoModel]) => draftOptionsStore.setState({ videoModel })} />
    );
  }
  return (
    <ModelPickerModal
      {...frame}
      kind="image"
      isOffered={capableModelFilters[kind]}
      maxModels={kind === 'merge' ? 1 : MAX_IMAGE_MODELS}
      onPick={(picked) => chooseModels(kind, picked)}
    />
  );
}
