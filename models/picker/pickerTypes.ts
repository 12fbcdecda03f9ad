import type { ModelInfo } from '~/foundation/api/types';
import type { ModelKind } from '../modelIds';

/** The selection of several models with check boxes. The caller holds it, and each change counts at once. */
export interface SeveralModels {
  max: number;
  /** Called with all selected models after each change. */
  onSelect: (models: readonly string[]) => void;
  /** What "Reset" selects: in a chat its own model, in the studio no model, which stands for the default one. */
  resetTo: readonly string[];
}

/** How many models the user has added, and how many are possible. */
export interface AddedModels {
  count: number;
  max: number;
}

/** The props of `ModelPickerModal` and of `ModelPickerDialog`, which it loads. */
export interface ModelPickerProps {
  isOpen: boolean;
  onClose: () => void;
  kind: ModelKind;
  /** Returns false for models that can't do the task, so that the picker leaves them out. */
  isOffered?: (model: ModelInfo) => boolean;
  /** The ids of the selected models. */
  selected: readonly string[];
  /** Called with the ids of all chosen models when the user has finished. `onClose` is called before. */
  onPick: (models: string[]) => void;
  /** Without this property, the user can select only one model. */
  several?: SeveralModels;
  /** With this property, each press on a model adds one: `onPick` is called, and the picker stays open. */
  added?: AddedModels;
  title?: string;
  hasPrices?: boolean;
  /** By default, the user must confirm an expensive chat model. False turns this off. */
  warnsOfCost?: boolean;
}
