// In which shape the studio orders its pictures.
import { type AspectRatio, aspectOptions } from '~/settings/aspectRatios';
import { saveSetting, useSetting } from '~/settings/userSettings';

export const chooseAspect = (value: AspectRatio) => saveSetting('imageAspectRatio', value);

export function useAspect(): (typeof aspectOptions)[number] {
  const ratio = useSetting('imageAspectRatio');
  return aspectOptions.find(({ value }) => value === ratio) ?? aspectOptions[0];
}
