// The plan table for wide screens. It shows all plans side by side.
import { memo, useCallback, useEffect, useRef, useState } from 'react';
import { appConfig } from '~/foundation/config/appConfig';
import { useLanguage } from '~/foundation/shell/language';
import { getSoldPlans } from '~/plans/planTables';
import { ChoosePlanButton } from './ChoosePlanButton';
import { PeriodSwitch } from './PeriodSwitch';
import {
  FeatureName,
  FeatureValue,
  FullTariffsLink,
  OtherPurchases,
  PlanPrice,
  SectionTitle,
  useUnavailablePlanHint,
} from './PlanParts';
import type { PlanTableProps } from './types';
import { type PlanFeatureSection, usePlanTable } from './usePlanTable';
import styles from './WidePlanTable.module.css';

/** Tells on which sides the table can be scrolled further. */
function useScrollEdges() {
  // Null until the scroll area is mounted. `measure` reads it on each call instead of keeping the
  // element, so the callback never has to change.
  const area = useRef<HTMLDivElement>(null);
  const [edges, setEdges] = useState({ left: false, right: false });

  const measure = useCallback(() => {
    // Without an element, all three numbers fall back to 0. Then `left` is 0 > 0 and `right` is 0
    // < -1, so neither side is marked as scrollable.
    const { scrollLeft = 0, clientWidth = 0, scrollWidth = 0 } = area.current ?? {};
    const left = scrollLeft > 0;
    // One pixel of tolerance, because browsers may report a fractional `scrollLeft` but round the
    // two widths. At the right end, 600.4 + 800 = 1400.4 is less than a `scrollWidth` of 1401, but
    // not less than 1400, so the edge counts as reached.
    const right = scrollLeft + clientWidth < scrollWidth - 1;
    // Scroll events come in quick succession. Returning the same object while both sides are
    // unchanged lets React skip the render of the whole table.
    setEdges((shown) => (shown.left === left && shown.right === right ? shown : { left, right }));
  }, []);

  useEffect(() => {
    // A `ResizeObserver` also reports once when it starts to observe, so this gives the first
    // measurement as well as those after a resize. Scrolling doesn't change the size, which is why
    // the area also calls `measure` in `onScroll`.
    const observer = new ResizeObserver(measure);
    if (area.current) observer.observe(area.current);
    return () => observer.disconnect();
  }, [measure]);

  return { area, edges, measure };
}

/** Shows the plan table on a wide screen: all plans side by side. */
export function WidePlanTable(props: PlanTableProps) {
  const { isGift, period, onChoosePeriod, isBusy, busyPlan, onChoose } = props;
  const { t } = useLanguage();
  // `plans` is a new array on each render, while `sections` keeps its identity until the lists of
  // models change. The memoised `Features` relies on that: a new array here would draw all its
  // rows again on each scroll edge or period change.
  const { plans, sections } = usePlanTable(props.user, isGift, period);
  const hintOf = useUnavailablePlanHint(props);
  const choose = t(isGift ? 'common:give' : 'common:connect');
  const { area, edges, measure } = useScrollEdges();

  return (
    <>
      {!appConfig.IS_INTERNATIONAL && (
        <div className={styles.periods}>
          <PeriodSwitch value={period} isBusy={isBusy} onChange={onChoosePeriod} />
        </div>
      )}
      <div className={styles.frame} data-more-left={edges.left} data-more-right={edges.right}>
        <div ref={area} className={styles.area} onScroll={measure}>
          <table className={styles.table}>
            <thead>
              <tr>
                <td rowSpan={4}>
                  <OtherPurchases {...props} />
                </td>
                {plans.map(({ key, name }) => (
                  <th key={key} scope="col" className={styles.plan}>
                    {name}
                  </th>
                ))}
              </tr>
              <tr>
                {plans.map(({ key, description }) => (
                  <td key={key} className={styles.description}>
                    {description}
                  </td>
                ))}
              </tr>
              <tr>
                {plans.map(({ key, price }) => (
                  <td key={key}>
                    <PlanPrice price={price} />
                  </td>
                ))}
              </tr>
              <tr>
                {plans.map((plan) => (
                  <td key={plan.key}>
                    {plan.label && (
                      <ChoosePlanButton
                        plan={plan}
                        hint={hintOf(plan)}
                        isBusy={isBusy}
                        isLoading={busyPlan === plan.label}
                        name={`${choose}: ${plan.name}`}
                        onClick={() => plan.label && onChoose(plan.label)}
                      >
                        {choose}
                      </ChoosePlanButton>
                    )}
                  </td>
                ))}
              </tr>
            </thead>
            <Features sections={sections} />
          </table>
        </div>
      </div>
      <div className={styles.end}>
        <FullTariffsLink />
      </div>
    </>
  );
}

/** The rows of the table, about a hundred. They are memoised, because they don't depend on the period or on a gift. */
const Features = memo(function Features({ sections }: { sections: PlanFeatureSection[] }) {
  // The cells match the columns of the header only by position, so this order must be the same as
  // that of `plans` in `WidePlanTable`. A plan that is missing from `row.plans` passes undefined
  // to `FeatureValue`.
  const plans = ['free', ...getSoldPlans()] as const;
  // Each section gets its own `tbody`, because a header with the scope "rowgroup" applies to the
  // rows of its group. The title is the key, so two sections must not share one.
  return sections.map(({ title, tooltip, items }) => (
    <tbody key={title}>
      <tr className={styles.section}>
        <th scope="rowgroup">
          <SectionTitle title={title} tooltip={tooltip} />
        </th>
        <td colSpan={plans.length} />
      </tr>
      {items.map((row) => (
        <tr key={row.id}>
          <th scope="row">
            <FeatureName {...row} />
          </th>
          {plans.map((plan) => (
            <td key={plan}>
              <FeatureValue value={row.plans[plan]} />
            </td>
          ))}
        </tr>
      ))}
    </tbody>
  ));
});
