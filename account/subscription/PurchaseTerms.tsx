// The terms that the user agrees to by paying.

import { Fragment, type ReactNode } from 'react';
import { linkColor } from '~/account/payment/linkColor';
import { appConfig } from '~/foundation/config/appConfig';
import { formatMoscowDate } from '~/foundation/format/dates';
import type { TextKey } from '~/foundation/format/translate';
import type { TextValues } from '~/foundation/shell/language';
import { Markup } from '~/foundation/ui/Markup';
import { getPlanDisplayName } from '~/plans/plans';
import { type Bill, formatBillPrice } from './bill';
import styles from './OfferText.module.css';

/**
 * A text key with its values. The two empty variants let the list below drop a sentence in place
 * with `&&`, and `PurchaseTerms` filters them out before rendering.
 */
type Sentence = [key: TextKey, values?: TextValues] | false | undefined;

/**
 * A fixed end date wins over the period, so a draft with both gets the "until" sentence. With
 * neither, the result is undefined and the sentence is left out.
 */
function termOf({ subscriptionEndsDate, period }: Bill['draft']): Sentence {
  if (subscriptionEndsDate) return ['common:until', { date: formatMoscowDate(subscriptionEndsDate) }];
  return period ? ['common:regular_write_off', { period }] : undefined;
}

/**
 * The order of the array is the order of the text. A gift leaves out three entries: the term, the
 * cancellation and the recurring payments. With a discount, `price` is the new price and
 * `oldPrice` the draft's own; without one, `oldPrice` is an empty string. A missing message limit
 * is shown as 0.
 */
function sentencesOf({ draft, order, discount }: Bill): Sentence[] {
  const { isGift } = order;
  const { IS_INTERNATIONAL, SITE_URL, TERMS_OF_SERVICE_URL, SUBSCRIPTION_TERMS_URL, PRIVACY_POLICY_URL } = appConfig;
  return [
    ['common:you_are_subscribing', { subscription: getPlanDisplayName(order.plan, true) }],
    !isGift && termOf(draft),
    ['common:requests_access', { requests: draft.limitMessagesCount || 0 }],
    [
      'common:requests_price',
      { price: formatBillPrice(draft, discount?.newPrice), oldPrice: discount ? formatBillPrice(draft) : '' },
    ],
    !isGift && ['common:cancel_subscription'],
    ['common:agree_message'],
    !isGift && [
      'common:offers_of_recurring_payments',
      { color: linkColor, termsLink: IS_INTERNATIONAL ? TERMS_OF_SERVICE_URL : SUBSCRIPTION_TERMS_URL },
    ],
    [
      'common:personal_data_processing_policies',
      { color: linkColor, privacyPolicyUrl: PRIVACY_POLICY_URL, mainSiteUrl: `${SITE_URL}/price` },
    ],
    ['common:pay_by_card_of_any_bank'],
  ];
}

/** Shows the terms that the user agrees to by paying for a plan. */
export function PurchaseTerms({ bill }: { bill: Bill }): ReactNode {
  // The text key also serves as the React key below, so a key may occur only once in the list.
  const sentences = sentencesOf(bill).filter((sentence) => !!sentence);
  return (
    <p className={styles.offer} dir="auto">
      {sentences.map(([key, values]) => (
        <Fragment key={key}>
          <Markup of={key} values={values} />{' '}
        </Fragment>
      ))}
    </p>
  );
}
