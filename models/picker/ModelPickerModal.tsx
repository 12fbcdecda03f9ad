import { useEffect } from 'react';
import { prefetchWhenIdle } from '~/foundation/shell/idleCode';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import type { ModelPickerProps } from './pickerTypes';

const loadDialog = () => import('./ModelPickerDialog');
const ModelPickerDialog = lazyDialog(() => loadDialog().then((module) => ({ default: module.ModelPickerDialog })));

/**
 * The dialog in which the user chooses models. Keep this component mounted, because its code loads while the page is
 * idle.
 */
export function ModelPickerModal(props: ModelPickerProps) {
  useEffect(() => prefetchWhenIdle([loadDialog]), []);
  return <ModelPickerDialog {...props} />;
}
