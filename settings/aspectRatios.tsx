import { AspectSquareIcon } from '~/foundation/ui/icons/AspectSquareIcon';
import { AspectTallIcon } from '~/foundation/ui/icons/AspectTallIcon';
import { AspectWideIcon } from '~/foundation/ui/icons/AspectWideIcon';
import type { Choice } from './ChoiceBar';

export type AspectRatio = '16:9' | '9:16' | '1:1';

const ICONS = { '16:9': AspectWideIcon, '9:16': AspectTallIcon, '1:1': AspectSquareIcon };

export const aspectRatioChoices = (testId: string): Choice<AspectRatio>[] =>
  (['16:9', '9:16', '1:1'] as const).map((value) => {
    const Icon = ICONS[value];
    return {
      value,
      label: (
        <>
          <Icon size={24} color="currentColor" />
          {value.replace(':', ' : ')}
        </>
      ),
      testId: `${testId}_${value}`,
    };
  });
