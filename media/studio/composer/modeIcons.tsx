/*
 * Pairs each composer mode with a component that draws its icon, taking two shared icons and
 * drawing the other three here as line art on a 24 by 24 grid. The `Record` type makes a
 * `GenerationMode` without an icon a type error.
 */
import { ImageIcon } from '~/foundation/ui/icons/ImageIcon';
import { type IconProps, LineIcon } from '~/foundation/ui/icons/LineIcon';
import { SparkleIcon } from '~/foundation/ui/icons/SparkleIcon';
import type { GenerationMode } from './generationModes';

/**
 * The stem reaches 12,11.5 and the outline ends at that same point, so the shoulders meet without
 * a closing `Z`. `props` come last, so a caller can override `stroke`.
 */
const HangerIcon = (props: IconProps) => (
  <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
    <path d="M9.5 7a2.5 2.5 0 1 1 3.6 2.2c-.7.4-1.1.8-1.1 1.6v.7l8.3 5.2c1.2.8.7 2.3-.7 2.3H4.4c-1.4 0-1.9-1.5-.7-2.3L12 11.5" />
  </LineIcon>
);

const FacesIcon = (props: IconProps) => (
  <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
    <path d="M4 8V6a2 2 0 0 1 2-2h2M16 4h2a2 2 0 0 1 2 2v2M20 16v2a2 2 0 0 1-2 2h-2M8 20H6a2 2 0 0 1-2-2v-2M9 9.5v.5M15 9.5v.5M8.8 14.5c1.8 1.7 4.6 1.7 6.4 0" />
  </LineIcon>
);

const PlayIcon = (props: IconProps) => (
  <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props}>
    <rect x="3" y="5" width="18" height="14" rx="3" />
    <path d="m10 9 5 3-5 3V9Z" />
  </LineIcon>
);

/** The icon of each mode of the studio's composer. */
export const modeIcons: Record<GenerationMode, (props: IconProps) => React.ReactNode> = {
  style: SparkleIcon,
  animate: PlayIcon,
  try_on: HangerIcon,
  faceswap: FacesIcon,
  get_prompt: ImageIcon,
};
