// The first step of a purchase. It shows what each plan costs and includes.
import { useEffect } from 'react';
import { isMobileUserAgent } from '~/foundation/config/platformInfo';
import { useAppType } from '~/foundation/shell/appType';
import { useIsNarrow } from '~/foundation/ui/screen';
import { loadModels, modelsStore } from '~/models/modelsStore';
import { PlanCardMobile } from './PlanCardMobile';
import type { PlanTableProps } from './types';
import { WidePlanTable } from './WidePlanTable';

/** Shows what each plan costs and includes, and lets the user choose one. */
export function PlanTable(props: PlanTableProps) {
  const { appType } = useAppType();
  const isNarrow = useIsNarrow();

  useEffect(() => {
    // Not every page has loaded the models. If they fail to load, the table only lacks their rows.
    if (!modelsStore.getState().lists) loadModels().catch((failure) => console.warn('No models to compare', failure));
  }, []);

  const isOneAtATime = isNarrow || isMobileUserAgent() || appType === 'webapp';
  return isOneAtATime ? <PlanCardMobile {...props} /> : <WidePlanTable {...props} />;
}
