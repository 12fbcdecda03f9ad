// The aspect ratios that the user can choose for pictures and films.
import { AspectSquareIcon } from '~/foundation/ui/icons/AspectSquareIcon';
import { AspectTallIcon } from '~/foundation/ui/icons/AspectTallIcon';
import { AspectWideIcon } from '~/foundation/ui/icons/AspectWideIcon';
import type { Choice } from './ChoiceBar';

/**
 * The aspect ratios that the user can choose, with their icons. The first one is the studio's default. If the setting
 * is "auto", the service chooses the aspect ratio of a picture, although the studio's button shows the first one.
 */
export const aspectRatioOptions = [
  { value: '16:9', Icon: AspectWideIcon },
  { value: '9:16', Icon: AspectTallIcon },
  { value: '1:1', Icon: AspectSquareIcon },
] as const;

export type AspectRatio = (typeof aspectRatioOptions)[number]['value'];

/** Returns the buttons for choosing an aspect ratio, for a `ChoiceBar`. */
export const aspectRatioChoices = (testId: string): Choice<AspectRatio>[] =>
  aspectRatioOptions.map(({ value, Icon }) => ({
    value,
    label: (
      <>
        <Icon size={24} color="currentColor" />
        {value.replace(':', ' : ')}
      </>
    ),
    testId: `${testId}_${value}`,
  }));
