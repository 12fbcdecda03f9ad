/*
 * Tells how to get an invoice, with the support address in the text and a button that copies it.
 * Both take the address from `appConfig.SUPPORT_EMAIL`, so the user copies what they read. The
 * component doesn't check that an address is set: `PaymentMethodGrid` offers its invoice button
 * only if there is one.
 */
import { appConfig } from '~/foundation/config/appConfig';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CheckmarkIcon } from '~/foundation/ui/icons/CheckmarkIcon';
import { CopyIcon } from '~/foundation/ui/icons/CopyIcon';
import { Markup } from '~/foundation/ui/Markup';
import { useCopy } from '~/foundation/ui/useCopy';
import styles from './CorporatePaymentStep.module.css';
import { linkColor } from './linkColor';

/** Explains how a company gets an invoice for a plan. */
export function CorporatePaymentStep() {
  const { t } = useLanguage();
  const { isCopied, copy } = useCopy(() => appConfig.SUPPORT_EMAIL);
  // The icon and the button's title both follow `isCopied`, so they confirm the copy together. The
  // button's `label` stays the same.
  const Icon = isCopied ? CheckmarkIcon : CopyIcon;

  return (
    <div className={styles.step}>
      <h3>{t('common:pay_corporate_title')}</h3>
      <p>
        <Markup of="common:pay_corporate_body" values={{ email: appConfig.SUPPORT_EMAIL, color: linkColor }} />
        <IconButton
          size={32}
          label={t('chat:copy')}
          title={t(isCopied ? 'common:copy_success' : 'chat:copy')}
          onClick={copy}
        >
          <Icon size="20px" />
        </IconButton>
      </p>
      <b>{t('common:pay_corporate_subtitle')}</b>
      <ul>
        <li>{t('common:pay_corporate_subtitle_1')}</li>
        <li>{t('common:pay_corporate_subtitle_2')}</li>
        <li>{t('common:pay_corporate_subtitle_3')}</li>
      </ul>
    </div>
  );
}
