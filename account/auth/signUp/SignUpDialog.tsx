// Answers every screen that asks for the sign-up dialog; the dialog's code comes with the first request.
import { useLocation } from 'react-router';
import { useDialog } from '~/foundation/shell/dialogs';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';

const SignUpModal = lazyDialog(() => import('./SignUpModal'));

/** Begins anew on every page: a finished registration leads to another one, and the dialog must not follow. */
export const SignUpDialog = () => <SignUpDialogOfPage key={useLocation().pathname} />;

function SignUpDialogOfPage() {
  const { isOpen, props, close } = useDialog('signUp');

  function turnDown() {
    close();
    props?.onClose?.();
  }

  return <SignUpModal isOpen={isOpen} onClose={turnDown} onRegister={props?.onRegister} />;
}
