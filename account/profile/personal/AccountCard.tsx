import { RenewalSection } from '~/account/cancellation/RenewalSection';
import { useLanguage } from '~/foundation/shell/language';
import styles from './AccountCard.module.css';
import { LinkedAccounts } from './LinkedAccounts';
import { SignInData, type SignInDataProps } from './SignInData';

/** Shows how the user signs in, which other accounts are linked, and whether the plan renews automatically. */
export function AccountCard(props: SignInDataProps) {
  const { t } = useLanguage();
  return (
    <section className={styles.card}>
      <h2>{t('profile:account')}</h2>
      <SignInData {...props} />
      <LinkedAccounts />
      <RenewalSection />
    </section>
  );
}
