import type { PeriodKey, PlanKey, UserRecord } from '~/foundation/api/types';

export interface PlanTableProps {
  user: UserRecord;
  isGift: boolean;
  onSwitchGift: (isGift: boolean) => void;
  period: PeriodKey;
  /** Missing while the period can't be chosen. */
  onChoosePeriod?: (period: PeriodKey) => void;
  isBusy: boolean;
  /** The plan whose bill is being written. */
  busyPlan?: PlanKey;
  onChoose: (plan: PlanKey) => void;
}
