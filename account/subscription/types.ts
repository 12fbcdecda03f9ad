import type { PeriodKey, PlanKey, UserRecord } from '~/foundation/api/types';
import type { SubscriptionType } from '~/plans/plans';

export interface PlanTableProps {
  user: UserRecord;
  isGift: boolean;
  onSwitchGift: (isGift: boolean) => void;
  period: PeriodKey;
  /** Missing while the period can't be chosen. */
  onChoosePeriod?: (period: PeriodKey) => void;
  /** Where one plan is shown at a time. */
  shownPlan?: SubscriptionType;
  onShowPlan: (plan: SubscriptionType) => void;
  isBusy: boolean;
  /** The plan whose bill is being written. */
  busyPlan?: PlanKey;
  onChoose: (plan: PlanKey) => void;
}
