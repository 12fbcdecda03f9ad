import { useLanguage } from '~/foundation/shell/language';
import { ModelPickerModal } from '~/models/picker/ModelPickerModal';
import { capableModelFilters, chooseModels, MAX_IMAGE_MODELS } from './imageModelSelection';
import { draftOptionsStore } from './studioDraft';
import { useStudioModels } from './useStudioModels';

/** With this filter, the picker adds further models to a short list of current ones. */
const anyModel = () => true;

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
      <ModelPickerModal
        {...frame}
        kind="video"
        isOffered={anyModel}
        onPick={([videoModel]) => draftOptionsStore.setState({ videoModel })}
      />
    );
  }
  const choose = (chosen: readonly string[]) => chooseModels(kind, chosen);
  return (
    <ModelPickerModal
      {...frame}
      kind="image"
      isOffered={capableModelFilters[kind]}
      several={kind === 'merge' ? undefined : { max: MAX_IMAGE_MODELS, resetTo: [], onSelect: choose }}
      onPick={choose}
    />
  );
}
