// What the studio's composer can be set to, besides making a picture of words and photos.
import type { TextKey } from '~/foundation/format/translate';

export type GenerationMode = 'try_on' | 'faceswap' | 'animate' | 'style' | 'get_prompt';

/** What a request comes to. It decides which models can do it. */
export type GenerationKind = 'creation' | 'edit' | 'merge' | 'video';

export const getGenerationKind = (mode: GenerationMode | null, pictureCount: number): GenerationKind => {
  if (mode === 'animate') return 'video';
  if (pictureCount > 1) return 'merge';
  return pictureCount === 1 ? 'edit' : 'creation';
};

interface ModeConfig {
  label: TextKey;
  minFiles: number;
  /** The pictures alone say what to do. */
  hidesText?: boolean;
  /** What each picture is to show, in their order. */
  fileLabels?: TextKey[];
}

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

export const modeConfigOf = (mode: GenerationMode | null): Omit<ModeConfig, 'label'> =>
  mode ? modeConfigs[mode] : { minFiles: 0 };

export const modeGroups: GenerationMode[][] = [['style', 'animate'], ['try_on', 'faceswap'], ['get_prompt']];

export const isComingSoon = (mode: GenerationMode): boolean => mode === 'get_prompt';
