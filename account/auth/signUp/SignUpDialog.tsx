// Answers every screen that asks for the sign-up dialog; the dialog's code comes with the first request.
import { Suspense, useState } from 'react';
import { useLocation } from 'react-router';
import { useDialog } from '~/foundation/shell/dialogs';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';

const SignUpModal = lazyOverlay(() => import('./SignUpModal').then((module) => ({ default: module.SignUpModal })));

/** Begins anew on every page: a finished registration leads to another one, and the dialog must not follow. */
export const SignUpDialog = () => <SignUpDialogOfPage key={useLocation().pathname} />;

function SignUpDialogOfPage() {
  const { isOpen, props, close } = useDialog('signUp');
  const [wasOpened, setWasOpened] = useState(false);
  if (isOpen && !wasOpened) setWasOpened(true);
  if (!wasOpened) return null;

  function turnDown() {
    close();
    props?.onClose?.();
  }

  return (
    <Suspense fallback={null}>
      <SignUpModal isOpen={isOpen} onClose={turnDown} onRegister={props?.onRegister} />
    </Suspense>
  );
}
