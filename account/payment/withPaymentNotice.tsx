// Shows a notice about an unfinished payment in a selling dialog, in place of the dialog's own content.
import { Loader } from '@mantine/core';
import { type ComponentType, useEffect, useState } from 'react';
import { InfoModal } from '~/account/InfoModal';
import { appConfig } from '~/foundation/config/appConfig';
import type { OpenStateProps } from '~/foundation/shell/DialogHost';
import type { DialogName } from '~/foundation/shell/dialogs';
import { useLanguage } from '~/foundation/shell/language';
import { BrandButton, GhostButton } from '~/foundation/ui/controls/buttonPresets';
import { WarningTriangleIcon } from '~/foundation/ui/icons/WarningTriangleIcon';
import { linkColor } from './linkColor';
import { dismissUnverifiedPayment, retryPaymentVerification, usePayment } from './paymentOutcome';
import type { Payment } from './paymentRecord';

const centered = { margin: 0, textAlign: 'center' } as const;

/**
 * Makes a selling dialog open with a notice in place of its own content, if an earlier payment is still under way or
 * couldn't be verified.
 */
export function withPaymentNotice<Props extends OpenStateProps>(name: DialogName, Dialog: ComponentType<Props>) {
  return function DialogWithPaymentNotice(props: Props) {
    const payment = usePayment();
    // The payment in the notice. It stays after the payment has ended, because the dialog is still fading out.
    const [shown, setShown] = useState(payment);
    // True if the service's response to a payment from this dialog was lost. A dialog that is already open shows the
    // notice only in this case. During all other payments, it keeps its own content.
    const isOurs = payment?.dialog === name && payment.state !== 'running';
    if (payment && payment !== shown && (shown || isOurs)) setShown(payment);
    return shown ? <PaymentNotice {...props} payment={shown} isOver={!payment} /> : <Dialog {...props} />;
  };
}

function PaymentNotice({ isOpen, onClose, payment, isOver }: OpenStateProps & { payment: Payment; isOver: boolean }) {
  const { t } = useLanguage();
  const isUnknown = payment.state === 'unknown';

  // biome-ignore lint/correctness/useExhaustiveDependencies: closes the dialog once, when the payment has ended.
  useEffect(() => {
    if (isOver) onClose();
  }, [isOver]);

  return (
    <InfoModal
      isOpen={isOpen}
      onClose={onClose}
      size="lg"
      icon={isUnknown ? <WarningTriangleIcon size="32px" color="var(--red500)" /> : <Loader />}
      title={t(isUnknown ? 'common:error_payment_verification' : 'common:payment_pending')}
      message={<p style={centered}>{payment.text}</p>}
      buttons={
        isUnknown ? (
          <>
            <GhostButton onClick={() => dismissUnverifiedPayment(payment)}>{t('common:close')}</GhostButton>
            {payment.goods.kind !== 'gift' && (
              <BrandButton onClick={() => retryPaymentVerification(payment)}>{t('common:reload')}</BrandButton>
            )}
          </>
        ) : (
          <GhostButton onClick={onClose}>{t('common:close')}</GhostButton>
        )
      }
    >
      {isUnknown && appConfig.SUPPORT_EMAIL && (
        <a href={`mailto:${appConfig.SUPPORT_EMAIL}`} style={{ ...centered, color: linkColor }}>
          {appConfig.SUPPORT_EMAIL}
        </a>
      )}
    </InfoModal>
  );
}
