// What each image model can do with a picture, and how the service names these abilities.
import type { ImageEditMode } from '~/foundation/api/fileApi';

/** The ways to make one picture from several. The values are stored with orders in local storage: don't change them. */
export const ImageStyleType = {
  Merge: 'merge_gpt',
  MergeHigh: 'merge_gpt_high',
  Merge1_5: 'merge_gpt_1_5',
  Merge1_5High: 'merge_gpt_1_5_high',
  MergeGoogleNanoBanana: 'merge_google_nano_banana',
  MergeGoogleNanoBananaPro: 'merge_google_nano_banana_pro',
  MergeQwenLora: 'merge_qwen_lora',
  /** Puts the first picture's face into the second. */
  FaceSwap: 'faceswap',
  /** Dresses the first picture's person in the second's clothes. */
  Fashion: 'fashion',
} as const;

/** The service's name for a way to make one picture from several. */
export type MergeType = (typeof ImageStyleType)[keyof typeof ImageStyleType];

/**
 * The models that can change pictures, with the service's names for these abilities. If neither the chosen model nor
 * the default model has an ability, the first model in this list with that ability is used.
 */
const ABILITIES = new Map<string, { edit: ImageEditMode; merge?: MergeType }>([
  ['GPT_IMAGE', { edit: 'edit_gpt', merge: 'merge_gpt' }],
  ['GPT_IMAGE_HIGH', { edit: 'edit_gpt_high', merge: 'merge_gpt_high' }],
  ['GPT_IMAGE_1_5', { edit: 'edit_gpt_1_5', merge: 'merge_gpt_1_5' }],
  ['GPT_IMAGE_1_5_HIGH', { edit: 'edit_gpt_1_5_high', merge: 'merge_gpt_1_5_high' }],
  ['GOOGLE-nano-banana', { edit: 'edit_google_nano_banana', merge: 'merge_google_nano_banana' }],
  ['GOOGLE-nano-banana-pro', { edit: 'edit_google_nano_banana_pro', merge: 'merge_google_nano_banana_pro' }],
  ['FLUX-kontext-max', { edit: 'edit_flux_kontext_max' }],
  ['QWEN-lora', { edit: 'edit_qwen_lora', merge: 'merge_qwen_lora' }],
]);

/** The image models that can change a picture. */
export const EDIT_CAPABLE_MODELS = [...ABILITIES.keys()];

/** The image models that can make one picture from several. */
export const MERGE_CAPABLE_MODELS = EDIT_CAPABLE_MODELS.filter((model) => ABILITIES.get(model)?.merge);

/** Returns the service's name for editing a picture with this model. */
export const getEditMode = (model: string): ImageEditMode => ABILITIES.get(model)?.edit ?? 'edit';
/** Returns the service's name for merging several pictures with this model. */
export const getMergeType = (model: string): MergeType => ABILITIES.get(model)?.merge ?? 'merge_gpt_1_5';
