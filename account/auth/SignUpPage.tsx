/*
 * Sets the page's translated title and description and places the sign-up form in the shared card
 * layout. `useVkReturn` is called for its effect alone.
 */
import { useLanguage } from '~/foundation/shell/language';
import { PageHead } from '~/foundation/ui/PageHead';
import { AuthPageLayout } from './AuthPageLayout';
import { SignUpPageForm } from './SignUpPageForm';
import { useVkReturn } from './vkReturn';

export function SignUpPage() {
  const { t } = useLanguage();
  useVkReturn();
  return (
    <>
      <PageHead title={t('head:sign_up_title')} description={t('head:sign_up_description')} />
      <AuthPageLayout page={<SignUpPageForm />} />
    </>
  );
}
