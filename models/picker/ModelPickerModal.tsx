import { useEffect } from 'react';
import { prefetchWhenIdle } from '~/foundation/shell/idleCode';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import type { ModelPickerProps } from './pickerTypes';

const loadDialog = () => import('./ModelPickerDialog');
const ModelPickerDialog = lazyDialog(() => loadDialog().then((module) => ({ default: module.ModelPickerDialog })));

/** Where the user chooses models. Mount it for good: its script comes while the page has nothing else to do. */
export function ModelPickerModal(props: ModelPickerProps) {
  useEffect(() => prefetchWhenIdle([loadDialog]), []);
  return <ModelPickerDialog {...props} />;
}
