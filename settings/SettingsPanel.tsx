import { Suspense, useState } from 'react';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import type { SettingsDialogProps } from './SettingsDialog';

const SettingsDialog = lazyOverlay(() =>
  import('./SettingsDialog').then((module) => ({ default: module.SettingsDialog })),
);

/** The settings in a dialog. Its script comes when it is first opened. */
export function SettingsPanel(props: SettingsDialogProps) {
  const [wasOpened, setWasOpened] = useState(props.isOpen);
  if (props.isOpen && !wasOpened) setWasOpened(true);

  if (!wasOpened) return null;
  return (
    <Suspense>
      <SettingsDialog {...props} />
    </Suspense>
  );
}
