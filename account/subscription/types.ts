import type { PeriodKey, PlanKey, UserRecord } from '~/foundation/api/types';
import type { SubscriptionType } from '~/plans/plans';

export interface PlanTableProps {
  user: UserRecord;
  isGift: boolean;
  onSwitchGift: (isGift: boolean) => void;
  period: PeriodKey;
  /** Missing if the user can't choose the period. The buttons for the periods are disabled then. */
  onChoosePeriod?: (period: PeriodKey) => void;
  /** The plan that the user has chosen to look at on a narrow screen, where the table shows one plan at a time. */
  shownPlan?: SubscriptionType;
  onShowPlan: (plan: SubscriptionType) => void;
  isBusy: boolean;
  /** The plan whose bill is loading. */
  busyPlan?: PlanKey;
  onChoose: (plan: PlanKey) => void;
}
