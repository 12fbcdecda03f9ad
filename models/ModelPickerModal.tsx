import { lazy, Suspense, useEffect, useState } from 'react';
import type { ModelKind } from './modelIds';

export interface ModelPickerProps {
  isOpen: boolean;
  onClose: () => void;
  kind: ModelKind;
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

const PRELOAD_AFTER_MS = 2000;

const loadDialog = () => import('./ModelPickerDialog');
const ModelPickerDialog = lazy(() => loadDialog().then((module) => ({ default: module.ModelPickerDialog })));

/** Where the user chooses models. Mount it for good: its script comes while the page has nothing else to do. */
export function ModelPickerModal(props: ModelPickerProps) {
  const [wasOpened, setWasOpened] = useState(props.isOpen);
  if (props.isOpen && !wasOpened) setWasOpened(true);

  useEffect(() => {
    const timer = setTimeout(loadDialog, PRELOAD_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);

  if (!wasOpened) return null;
  return (
    <Suspense>
      <ModelPickerDialog {...props} />
    </Suspense>
  );
}
