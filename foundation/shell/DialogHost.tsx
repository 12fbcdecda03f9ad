import { type ComponentType, useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { closeDialog, type DialogName, type DialogPropsByName, dialogStore, useDialog } from './dialogs';

export interface OpenStateProps {
  isOpen: boolean;
  onClose: () => void;
}

interface DialogHostProps<Name extends DialogName> {
  name: Name;
  Dialog: ComponentType<DialogPropsByName[Name] & OpenStateProps>;
}

/**
 * Answers whoever asks for a dialog. Each opening begins anew, with the props that it was asked for with. No dialog
 * outlasts its page.
 */
export function DialogHost<Name extends DialogName>({ name, Dialog }: DialogHostProps<Name>) {
  const { isOpen, props } = useDialog(name);
  const { pathname } = useLocation();
  // The dialog keeps its props while it fades away.
  const [opening, setOpening] = useState({ count: 0, props });
  if (props && props !== opening.props) setOpening(({ count }) => ({ count: count + 1, props }));

  // biome-ignore lint/correctness/useExhaustiveDependencies: leaving the page closes it.
  useEffect(() => () => closeDialog(name), [pathname, name]);

  // Work that ends late must not close what was opened meanwhile.
  const closeThis = () => {
    if (dialogStore.getState()[name] === opening.props) closeDialog(name);
  };

  return opening.props && <Dialog key={opening.count} {...opening.props} isOpen={isOpen} onClose={closeThis} />;
}
