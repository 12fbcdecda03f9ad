/*
 * Puts the sign-up form into the layout of the auth pages. It passes no `onRegister`, so the later
 * steps keep their "Back" buttons.
 */
import { useLanguage } from '~/foundation/shell/language';
import { PageHead } from '~/foundation/ui/PageHead';
import { AuthPageLayout } from '../AuthPageLayout';
import { useFinishVkSignIn } from '../social/vkReturn';
import { SignUpPageForm } from './SignUpPageForm';

export function SignUpPage() {
  const { t } = useLanguage();
  useFinishVkSignIn();
  return (
    <>
      <PageHead title={t('head:sign_up_title')} description={t('head:sign_up_description')} />
      <AuthPageLayout page={<SignUpPageForm />} />
    </>
  );
}
