// The plan table for narrow screens. It shows one plan at a time.
import { useEffect, useRef } from 'react';
import { appConfig } from '~/foundation/config/appConfig';
import { useLanguage } from '~/foundation/shell/language';
import { ChoosePlanButton } from './ChoosePlanButton';
import { PeriodSwitch } from './PeriodSwitch';
import styles from './PlanCardMobile.module.css';
import {
  FeatureName,
  FeatureValue,
  FullTariffsLink,
  OtherPurchases,
  PlanPrice,
  SectionTitle,
  useUnavailablePlanHint,
} from './PlanParts';
import { defaultShownPlan } from './purchaseRules';
import type { PlanTableProps } from './types';
import { usePlanTable } from './usePlanTable';

/** Shows the plan table on a narrow screen: one plan at a time. */
export function PlanCardMobile(props: PlanTableProps) {
  const { user, isGift, period, onChoosePeriod, isBusy, busyPlan, onChoose, shownPlan, onShowPlan } = props;
  const { t } = useLanguage();
  // The columns depend on the user, the gift flag and the period, so the list of plans can differ
  // from one render to the next while `shownPlan` stays the same.
  const { plans, sections } = usePlanTable(user, isGift, period);
  const hintOf = useUnavailablePlanHint(props);
  // `shownPlan` comes from the parent and is undefined until a tab is clicked. Until then the
  // default is worked out again on each render, from the keys that the table currently has.
  const shownKey =
    shownPlan ??
    defaultShownPlan(
      user,
      plans.map(({ key }) => key),
    );
  // Undefined if the key isn't among the current plans. The component then renders nothing, see
  // the check below.
  const shown = plans.find(({ key }) => key === shownKey);
  // Only the tab whose key equals `shownKey` gets this ref. React moves the ref before it runs
  // effects, so the effect below already finds the new tab.
  const shownTab = useRef<HTMLButtonElement>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when another plan is shown, to scroll to its tab.
  useEffect(() => {
    // Also runs after the first render, so a default plan far along the row is scrolled into view
    // too. `block: 'nearest'` avoids vertical scrolling if the tab is already visible.
    shownTab.current?.scrollIntoView({ behavior: 'smooth', inline: 'center', block: 'nearest' });
  }, [shownKey]);

  // This return has to stay below the hooks, because React needs the same hooks in the same order
  // on each render.
  if (!shown) return null;
  // A row without an entry for the shown plan falls back to `false`, which `FeatureValue` draws as
  // the "no" icon; undefined would leave the cell empty. The button reports `shown.label`, not
  // `shown.key`, and `busyPlan` is compared with the label as well. A plan without a label gets no
  // button.
  return (
    <div className={styles.card}>
      <div className={styles.scroll}>
        <div className={styles.others}>
          <OtherPurchases {...props} />
        </div>
        {!appConfig.IS_INTERNATIONAL && (
          <div className={styles.periods}>
            <PeriodSwitch value={period} isBusy={isBusy} onChange={onChoosePeriod} />
          </div>
        )}
        <table className={styles.table}>
          <thead>
            <tr>
              <th scope="col">
                <span className={styles.plan}>{shown.name}</span>
                <span className={styles.description}>{shown.description}</span>
              </th>
              <td>
                <PlanPrice price={shown.price} />
              </td>
            </tr>
          </thead>
          {sections.map(({ title, tooltip, items }) => (
            <tbody key={title}>
              <tr className={styles.section}>
                <th scope="rowgroup" colSpan={2}>
                  <SectionTitle title={title} tooltip={tooltip} />
                </th>
              </tr>
              {items.map((row) => (
                <tr key={row.id}>
                  <th scope="row">
                    <FeatureName {...row} />
                  </th>
                  <td>
                    <FeatureValue value={row.plans[shown.key] ?? false} />
                  </td>
                </tr>
              ))}
            </tbody>
          ))}
        </table>
        <FullTariffsLink />
      </div>
      <div className={styles.choice}>
        <div className={styles.tabs}>
          {plans.map(({ key, name }) => (
            <button
              key={key}
              ref={key === shownKey ? shownTab : undefined}
              type="button"
              aria-pressed={key === shownKey}
              onClick={() => onShowPlan(key)}
            >
              {name}
            </button>
          ))}
        </div>
        {shown.label && (
          <ChoosePlanButton
            plan={shown}
            size="md"
            hint={hintOf(shown)}
            isBusy={isBusy}
            isLoading={busyPlan === shown.label}
            onClick={() => shown.label && onChoose(shown.label)}
          >
            {t(isGift ? 'common:gift_tariff' : 'common:connect_tariff', { value: shown.name })}
          </ChoosePlanButton>
        )}
      </div>
    </div>
  );
}
