import { Suspense, useEffect, useState } from 'react';
import { fetchWhenIdle } from '~/foundation/shell/idleCode';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import type { ModelPickerProps } from './pickerTypes';

const loadDialog = () => import('./ModelPickerDialog');
const ModelPickerDialog = lazyOverlay(() => loadDialog().then((module) => ({ default: module.ModelPickerDialog })));

/** Where the user chooses models. Mount it for good: its script comes while the page has nothing else to do. */
export function ModelPickerModal(props: ModelPickerProps) {
  const [wasOpened, setWasOpened] = useState(props.isOpen);
  if (props.isOpen && !wasOpened) setWasOpened(true);

  useEffect(() => fetchWhenIdle([loadDialog]), []);

  if (!wasOpened) return null;
  return (
    <Suspense>
      <ModelPickerDialog {...props} />
    </Suspense>
  );
}
