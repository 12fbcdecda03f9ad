/*
 * Shows the packages as radio buttons in one fieldset, with the number of requests, the price and
 * the cost per request. The choice lives in the parent: a click only reports a price through
 * `onChoose`, and the mark moves once that price comes back as `chosenPrice`. The price thus
 * identifies a package, so two packages with the same price would both be marked.
 */
import type { ExtraRequestsOffer } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { useLanguage } from '~/foundation/shell/language';
import { RadioCircle } from '~/foundation/ui/controls/RadioCircle';
import { SparkleIcon } from '~/foundation/ui/icons/SparkleIcon';
import { WalletIcon } from '~/foundation/ui/icons/WalletIcon';
import { Markup } from '~/foundation/ui/Markup';
import { formatCostPerRequest } from '~/plans/prices';
import styles from './RequestPackages.module.css';

interface RequestPackagesProps {
  packages: ExtraRequestsOffer['extraRequests'];
  /**
   * If this is missing or matches no package, no radio button is checked and nothing scrolls.
   */
  chosenPrice?: number;
  isDisabled: boolean;
  onChoose: (price: number) => void;
}

/**
 * Defined outside the component, so that React gets the same ref function on each render and calls
 * it only when the choice moves. An inline function would scroll on every render. React may pass
 * null when it detaches the ref.
 */
const bringIntoView = (chosen: HTMLElement | null) => chosen?.scrollIntoView({ block: 'nearest' });

/** Lets the user choose a package of requests to AI models. */
export function RequestPackages({ packages, chosenPrice, isDisabled, onChoose }: RequestPackagesProps) {
  const { t, locale } = useLanguage();
  // The code goes to the formatter of the cost per request, and the sign stands after the price.
  // Both depend on the configuration, not on the user's language.
  const [currency, sign] = appConfig.IS_INTERNATIONAL ? ['EUR', '€'] : ['RUB', '₽'];

  return (
    <fieldset className={styles.packages} disabled={isDisabled} aria-label={t('common:choose_packages')}>
      {packages.map(({ price, requestsCount }) => {
        const cost = formatCostPerRequest(price, requestsCount, currency, locale);
        return (
          <label key={price} ref={price === chosenPrice ? bringIntoView : undefined} className={styles.package}>
            <input type="radio" name="package" checked={price === chosenPrice} onChange={() => onChoose(price)} />
            <RadioCircle
              isActive={price === chosenPrice}
              selectedColor="var(--brand500)"
              defaultColor="var(--neutralsLight)"
            />
            <span className={styles.lines}>
              <span>
                <SparkleIcon size="20px" />
                <span>
                  {t('common:requests_left')} <b>{requestsCount.toLocaleString('ru-RU')}</b>
                </span>
              </span>
              <span>
                <WalletIcon size="20px" />
                <span>
                  {t('common:price')} {`${price.toLocaleString('ru-RU')} ${sign}`}
                </span>
              </span>
              <span className={styles.cost}>{cost && <Markup {...cost} />}</span>
            </span>
          </label>
        );
      })}
    </fieldset>
  );
}
