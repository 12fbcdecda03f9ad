/*
 * Stores the chosen aspect ratio as a plain string in the user's settings and turns it back into
 * an option with its icon when a component reads it.
 */
import { AspectSquareIcon } from '~/foundation/ui/icons/AspectSquareIcon';
import { AspectTallIcon } from '~/foundation/ui/icons/AspectTallIcon';
import { AspectWideIcon } from '~/foundation/ui/icons/AspectWideIcon';
import { saveSetting, useSetting } from '~/settings/userSettings';

/** The first one stands for every shape that the studio doesn't know. */
export const aspectOptions = [
  { value: '16:9', Icon: AspectWideIcon },
  { value: '9:16', Icon: AspectTallIcon },
  { value: '1:1', Icon: AspectSquareIcon },
] as const;

type AspectOption = (typeof aspectOptions)[number];

export const chooseAspect = (value: AspectOption['value']) => saveSetting('imageAspectRatio', value);

export function useAspect(): AspectOption {
  const ratio = useSetting('imageAspectRatio');
  // A saved '4:3' matches no entry, so the caller gets the 16:9 option instead of undefined.
  return aspectOptions.find(({ value }) => value === ratio) ?? aspectOptions[0];
}
