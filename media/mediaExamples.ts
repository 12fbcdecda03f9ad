// Examples of what the image and video models can make: a prompt, and the picture or film.

import { appConfig } from '~/foundation/config/appConfig';
import { lookUp } from '~/foundation/format/lookUp';
import type { KeyWithin, TextKey } from '~/foundation/format/translate';
import { translate } from '~/foundation/shell/language';
import type { ImageModelId, VideoModelId } from '~/models/modelIds';
import { getShortChatModelName } from '~/models/modelNames';
import type { GalleryItem } from './types';

type ExampleName = KeyWithin<'example_messages'>;

/** An example of a model's work: a prompt, and the address of the picture or film. */
export interface MediaExample {
  /** The key of the prompt's text in the translations. */
  textKey: TextKey;
  address: string;
}

/** The examples are shown in this order. Each value is the name of the example's text and of its file. */
const imageExamples: Partial<Record<ImageModelId, ExampleName>> = {
  GPT_IMAGE: 'gpt_image',
  GPT_IMAGE_HIGH: 'gpt_image_hight',
  GPT_IMAGE_1_5: 'gpt_image_1_5',
  GPT_IMAGE_1_5_HIGH: 'gpt_image_1_5_hight',
  'MIDJOURNEY-7': 'midjourney_7',
  'MIDJOURNEY-6.1': 'midjourney_6',
  GROK: 'grok_xai',
  'FLUX-pro': 'flux_pro',
  'FLUX-schnell': 'flux_schnell',
  'FLUX-ultra': 'flux_ultra',
  'FLUX-kontext-max': 'flux_kontext_max',
  IDEOGRAM: 'ideogram',
  IDEOGRAM_TURBO: 'ideogram_turbo',
  'RECRAFT-v3': 'recraft',
  'GOOGLE-nano-banana': 'google_nano_banana',
  'GOOGLE-nano-banana-pro': 'google_nano_banana_pro',
  'BYTEDANCE-seedream-4': 'byte_dance_seedream',
  'QWEN-lora': 'qwen_lora',
};

const FALLBACK_VIDEO = 'kling_pro';
const videoExamples: Partial<Record<VideoModelId, ExampleName>> = {
  'kling-v1.6/standard': 'kling_standard',
  'kling-v1.5/pro': FALLBACK_VIDEO,
  'kling-v2/master': 'kling_master',
  'veo-3.1': 'veo',
  'veo-3.1/fast': 'veo_fast',
  'seedance-v1/lite': 'seedance_lite',
  'seedance-v1/pro': 'seedance_pro',
  'kling-v2.5-turbo/pro': 'kling_turbo_pro',
  'kling-v2.6/pro': 'kling_pro_26',
  'kling-o1/standard': 'kling_o1_standard',
  'kling-v3/pro': 'kling_v3_pro',
  'kling-v3/standard': 'kling_v3_standard',
  'sora-2': 'sora',
  'sora-2/pro': 'sora_pro',
};

/** The examples of these models need their sound, and browsers don't start a video with sound by themselves. */
const MODELS_WITHOUT_AUTOPLAY = new Set(['veo-3.1', 'veo-3.1/fast']);

const exampleOf = (name: ExampleName, file: string): MediaExample => ({
  textKey: `example_messages:${name}`,
  address: `${appConfig.SHOWCASE_URL}/${file}`,
});

/** Returns the sample pictures for users who have no pictures yet, and for visitors. */
export const createSamplePictures = (): GalleryItem[] =>
  Object.entries(imageExamples).map(([model, name], id) => {
    const { textKey, address } = exampleOf(name, `images/${name}.jpg`);
    return {
      id,
      mediaType: 'image',
      isSample: true,
      imageUrl: address,
      imageUrl500px: address,
      prompt: translate(textKey),
      imageGenerationType: getShortChatModelName(model, 'image') || model,
    };
  });

/** Returns an example for a video model: a prompt and its film. If the model has none, they come from another model. */
export function videoExampleOf(model: string): MediaExample & { canAutoplay: boolean } {
  const name = lookUp(videoExamples, model) ?? FALLBACK_VIDEO;
  return { ...exampleOf(name, `videos/${name}.mp4`), canAutoplay: !MODELS_WITHOUT_AUTOPLAY.has(model) };
}
