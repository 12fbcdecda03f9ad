// The first step of the purchase: what each plan costs and includes.
import { useEffect } from 'react';
import { isMobileUserAgent } from '~/foundation/config/platformInfo';
import { useAppType } from '~/foundation/shell/appType';
import { useIsNarrow } from '~/foundation/ui/screen';
import { loadModels, modelsStore } from '~/models/modelsStore';
import { PlanCardMobile } from './PlanCardMobile';
import type { PlanTableProps } from './types';
import { WidePlanTable } from './WidePlanTable';

export function PlanTable(props: PlanTableProps) {
  const { appType } = useAppType();
  const isNarrow = useIsNarrow();

  useEffect(() => {
    // Not every page needs the models; without them the table is merely shorter.
    if (!modelsStore.getState().lists) loadModels().catch((failure) => console.warn('No models to compare', failure));
  }, []);

  const isOneAtATime = isNarrow || isMobileUserAgent() || appType === 'webapp';
  return isOneAtATime ? <PlanCardMobile {...props} /> : <WidePlanTable {...props} />;
}
