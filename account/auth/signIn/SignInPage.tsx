/*
 * Puts the sign-in form into the layout of the account pages and sets the translated title and
 * description of the page.
 */
import { useLanguage } from '~/foundation/shell/language';
import { PageHead } from '~/foundation/ui/PageHead';
import { AuthPageLayout } from '../AuthPageLayout';
import { SignInForm } from './SignInForm';

export function SignInPage() {
  const { t } = useLanguage();
  return (
    <>
      <PageHead title={t('head:sign_in_title')} description={t('head:sign_in_description')} />
      <AuthPageLayout page={<SignInForm />} />
    </>
  );
}
