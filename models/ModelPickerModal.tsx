import { lazy, Suspense, useEffect, useState } from 'react';
import type { ModelPickerProps } from './pickerTypes';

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
