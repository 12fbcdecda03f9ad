// The modes of the studio's composer. Without a mode, it makes a picture from text and photos.
import type { TextKey } from '~/foundation/format/translate';

/**
 * What the studio's composer does with the attached photos. Stored in local storage with drafts and orders, so the
 * values must stay.
 */
export type GenerationMode = 'try_on' | 'faceswap' | 'animate' | 'style' | 'get_prompt';

/** The kind of a request. It decides which models can carry out the request. */
export type GenerationKind = 'creation' | 'edit' | 'merge' | 'video';

/** Returns which kind of request the studio sends with this mode and number of photos. */
export const getGenerationKind = (mode: GenerationMode | null, pictureCount: number): GenerationKind => {
  if (mode === 'animate') return 'video';
  if (pictureCount > 1) return 'merge';
  return pictureCount === 1 ? 'edit' : 'creation';
};

interface ModeConfig {
  label: TextKey;
  minFiles: number;
  /** True if the composer has no text field in this mode, because the photos alone say what to do. */
  hidesText?: boolean;
  /** What each photo must show, in the order of the photos. */
  fileLabels?: TextKey[];
}

/** The label of each mode, and the photos and text that it needs. */
export const modeConfigs: Record<GenerationMode, ModeConfig> = {
  try_on: {
    label: 'image:try_on_clothes',
    minFiles: 2,
    hidesText: true,
    fileLabels: ['image:me', 'image:clothes'],
  },
  faceswap: {
    label: 'image:change_face',
    minFiles: 2,
    hidesText: true,
    fileLabels: ['image:photo', 'image:new_face'],
  },
  animate: { label: 'image:animate_photo', minFiles: 1, fileLabels: ['common:image'] },
  style: { label: 'common:style', minFiles: 1, fileLabels: ['image:photo'] },
  get_prompt: { label: 'image:get_prompt', minFiles: 1 },
};

/** Returns the photos and text that a mode needs. Null stands for no mode. */
export const modeConfigOf = (mode: GenerationMode | null): Omit<ModeConfig, 'label'> =>
  mode ? modeConfigs[mode] : { minFiles: 0 };

/** The order of the modes in their list. Lines separate the groups. */
export const modeGroups: GenerationMode[][] = [['style', 'animate'], ['try_on', 'faceswap'], ['get_prompt']];

/** Tells whether a mode is in the list, but can't be used yet. */
export const isComingSoon = (mode: GenerationMode): boolean => mode === 'get_prompt';
