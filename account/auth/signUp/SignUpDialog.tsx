// Mounts the sign-up dialog, which any component can open by the name `signUp`. Its code loads when it opens for the
// first time.
import { useLocation } from 'react-router';
import { useDialog } from '~/foundation/shell/dialogs';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';

const SignUpModal = lazyDialog(() => import('./SignUpModal'));

/**
 * Mounts the sign-up dialog, and remounts it on each page. A finished sign-up opens another page, and the dialog must
 * not stay open there.
 */
export const SignUpDialog = () => <SignUpDialogOfPage key={useLocation().pathname} />;

function SignUpDialogOfPage() {
  const { isOpen, props, close } = useDialog('signUp');

  function closeAndNotify() {
    close();
    props?.onClose?.();
  }

  return <SignUpModal isOpen={isOpen} onClose={closeAndNotify} onRegister={props?.onRegister} />;
}
