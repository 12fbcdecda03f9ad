import type { ModelInfo } from '~/foundation/api/types';
import type { ModelKind } from '../modelIds';

export interface ModelPickerProps {
  isOpen: boolean;
  onClose: () => void;
  kind: ModelKind;
  /** Leaves out models that can't do what they are chosen for. */
  isOffered?: (model: ModelInfo) => boolean;
  /** The ids of the models in use. */
  selected: readonly string[];
  /** Gets the ids of the whole new choice, once, when the user has settled it; the dialog closes by itself. */
  onPick: (models: string[]) => void;
  /** More than one lets the user choose several. */
  maxModels?: number;
  title?: string;
  hasPrices?: boolean;
  /** Picking an expensive chat model asks for confirmation first, unless the caller says otherwise. */
  warnsOfCost?: boolean;
}
