import type { ModelInfo } from '~/foundation/api/types';
import type { ModelKind } from '../modelIds';

/** The props of `ModelPickerModal` and of `ModelPickerDialog`, which it loads. */
export interface ModelPickerProps {
  isOpen: boolean;
  onClose: () => void;
  kind: ModelKind;
  /** Returns false for models that can't do the task, so that the picker leaves them out. */
  isOffered?: (model: ModelInfo) => boolean;
  /** The ids of the models that are already chosen when the picker opens. */
  selected: readonly string[];
  /** Called once with the ids of all chosen models, when the user has finished. `onClose` is called before. */
  onPick: (models: string[]) => void;
  /** How many models the user can choose. One by default. */
  maxModels?: number;
  title?: string;
  hasPrices?: boolean;
  /** By default, the user must confirm an expensive chat model. False turns this off. */
  warnsOfCost?: boolean;
}
