import { useLanguage } from '~/foundation/shell/language';
import { PageHead } from '~/foundation/ui/PageHead';
import { AuthPageLayout } from './AuthPageLayout';
import { SignUpPageForm } from './SignUpPageForm';
import { useVkSignIn } from './vkSignIn';

export function SignUpPage() {
  const { t } = useLanguage();
  const vkAuthData = useVkSignIn();
  return (
    <>
      <PageHead title={t('head:sign_up_title')} description={t('head:sign_up_description')} />
      <AuthPageLayout page={<SignUpPageForm vkAuthData={vkAuthData} />} />
    </>
  );
}
