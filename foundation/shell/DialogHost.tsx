import { type ComponentType, useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { closeDialog, type DialogName, type DialogPropsByName, dialogStore, useDialog } from './dialogs';

/** The props with which `DialogHost` opens and closes a dialog. */
export interface OpenStateProps {
  isOpen: boolean;
  onClose: () => void;
}

interface DialogHostProps<Name extends DialogName> {
  name: Name;
  Dialog: ComponentType<DialogPropsByName[Name] & OpenStateProps>;
}

/**
 * Shows a dialog whenever it is opened by name. Each opening starts with a fresh state and its own props. The dialog
 * closes when the user leaves the page.
 */
export function DialogHost<Name extends DialogName>({ name, Dialog }: DialogHostProps<Name>) {
  const { isOpen, props } = useDialog(name);
  const { pathname } = useLocation();
  // The dialog keeps its props while it fades away.
  const [opening, setOpening] = useState({ count: 0, props });
  if (props && props !== opening.props) setOpening(({ count }) => ({ count: count + 1, props }));

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new pathname closes the dialog.
  useEffect(() => () => closeDialog(name), [pathname, name]);

  // If the user has closed and reopened the dialog, an action of the earlier opening must not close it when it ends.
  const closeThis = () => {
    if (dialogStore.getState()[name] === opening.props) closeDialog(name);
  };

  return opening.props && <Dialog key={opening.count} {...opening.props} isOpen={isOpen} onClose={closeThis} />;
}
