import { useEffect } from 'react';
import { prefetchWhenIdle } from '~/foundation/shell/idleCode';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import type { ModelPickerProps } from './pickerTypes';

const loadDialog = () => import('./ModelPickerDialog');
const ModelPickerDialog = lazyDialog(() => loadDialog().then((module) => ({ default: module.ModelPickerDialog })));

/**
 * The dialog in which the user chooses models. Keep this component mounted while the dialog is closed, so that the
 * dialog's code loads before the user needs it.
 */
export function ModelPickerModal(props: ModelPickerProps) {
  useEffect(() => prefetchWhenIdle([loadDialog]), []);
  return <ModelPickerDialog {...props} />;
}
