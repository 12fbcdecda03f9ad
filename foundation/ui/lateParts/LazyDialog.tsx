import { type ComponentType, useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import {
  closeDialog,
  type DialogName,
  type DialogProps,
  dialogStore,
  openDialog,
  useDialog,
} from '~/foundation/shell/dialogs';
import { OnItsWay } from './lazyPart';
import { sayFailure } from './missingParts';

export interface OpenedDialog {
  isOpen: boolean;
  onClose: () => void;
}

interface LazyDialogProps<Name extends DialogName> {
  name: Name;
  load: () => Promise<ComponentType<DialogProps[Name] & OpenedDialog>>;
}

/**
 * Answers whoever asks for a dialog; the dialog's code comes with its first opening. Each opening begins anew, with
 * the props that it was asked for with. No dialog outlasts its page.
 */
export function LazyDialog<Name extends DialogName>({ name, load }: LazyDialogProps<Name>) {
  const { isOpen, props } = useDialog(name);
  const { pathname } = useLocation();
  const [Content, setContent] = useState<ComponentType<DialogProps[Name] & OpenedDialog>>();
  // The dialog keeps its props while it fades away.
  const [opening, setOpening] = useState({ count: 0, props });
  if (props && props !== opening.props) setOpening(({ count }) => ({ count: count + 1, props }));

  // biome-ignore lint/correctness/useExhaustiveDependencies: leaving the page closes it.
  useEffect(() => () => closeDialog(name), [pathname, name]);

  useEffect(() => {
    if (!isOpen || Content) return;
    load().then(
      (loaded) => setContent(() => loaded),
      (failure) => {
        const asked = dialogStore.getState()[name] as DialogProps[Name] | undefined;
        closeDialog(name);
        if (asked) sayFailure(failure, () => openDialog(name, asked));
      },
    );
  }, [isOpen, Content, load, name]);

  // Work that ends late must not close what was opened meanwhile.
  const closeThis = () => {
    if (dialogStore.getState()[name] === opening.props) closeDialog(name);
  };

  if (!opening.props) return null;
  if (Content) return <Content key={opening.count} {...opening.props} isOpen={isOpen} onClose={closeThis} />;
  return isOpen && <OnItsWay />;
}
