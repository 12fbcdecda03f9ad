// How long each kind of generation usually takes. The service reports no progress while it works.
import { lookUp } from '~/foundation/format/lookUp';

/**
 * How fast the estimated progress of a picture or film grows. Stored in the browser with unfinished pictures
 * (`unfinished_picture_…`), so the fields keep their names.
 */
export interface ProgressConfig {
  /** How long the service usually needs, in milliseconds. */
  time: number;
  /** How many percentage points the progress grows with each update. A larger step means fewer updates. */
  step: number;
}

export const SECOND_MS = 1000;

const seconds = (count: number, step = 1): ProgressConfig => ({ time: count * SECOND_MS, step });

/** The expected times, by image model or by the kind of edit. */
export const imageGenerationTimes: Record<string, ProgressConfig> = {
  GPT_IMAGE: seconds(45),
  GPT_IMAGE_HIGH: seconds(80),
  GPT_IMAGE_1_5: seconds(45),
  GPT_IMAGE_1_5_HIGH: seconds(80),
  'MIDJOURNEY-7': seconds(55),
  'MIDJOURNEY-6.1': seconds(45),
  'FLUX-pro': seconds(15),
  'FLUX-schnell': seconds(12, 5),
  'FLUX-ultra': seconds(30),
  'DALLE-3': seconds(30),
  IDEOGRAM: seconds(25),
  IDEOGRAM_TURBO: seconds(20),
  'RECRAFT-v3': seconds(22),
  GROK: seconds(25),
  'QWEN-lora': seconds(60),
  faceswap: seconds(22),
  merge_gpt: seconds(85),
  merge_gpt_high: seconds(145),
  merge_gpt_1_5: seconds(85),
  merge_gpt_1_5_high: seconds(145),
  edit_gpt: seconds(85),
  edit_gpt_high: seconds(145),
  edit_gpt_1_5: seconds(85),
  edit_gpt_1_5_high: seconds(145),
  fashion: seconds(45),
  'FLUX-kontext-max': seconds(25),
  'GOOGLE-nano-banana-pro': seconds(80),
  'GOOGLE-nano-banana': seconds(25),
  'BYTEDANCE-seedream-4': seconds(45),
  merge_google_nano_banana: seconds(25),
  merge_google_nano_banana_pro: seconds(80),
  merge_qwen_lora: seconds(60),
};

const SORA_TIMES = { 4: seconds(1000), 8: seconds(2000), 12: seconds(3000) };

/**
 * The expected times, by video model and by the film's length in seconds. service/model/modelTables.ts says which
 * lengths are offered.
 */
export const videoGenerationTimes: Record<string, Record<string, ProgressConfig>> = {
  'kling-v1.6/standard': { 5: seconds(198), 10: seconds(370) },
  'kling-v1.5/pro': { 5: seconds(259), 10: seconds(358) },
  'kling-v1.6/pro': { 5: seconds(320) },
  'kling-v2/master': { 5: seconds(250) },
  'kling-v2.5-turbo/pro': { 5: seconds(250), 10: seconds(500) },
  'kling-v2.6/pro': { 5: seconds(200), 10: seconds(400) },
  'kling-o1/standard': { 5: seconds(100) },
  'kling-v3/standard': { 5: seconds(200), 10: seconds(300) },
  'kling-v3/pro': { 5: seconds(400), 10: seconds(600) },
  'veo-3.1': { 8: seconds(98) },
  'veo-3.1/fast': { 8: seconds(35) },
  'seedance-v1/lite': { 5: seconds(84), 10: seconds(131) },
  'seedance-v1/pro': { 5: seconds(215), 10: seconds(191) },
  'sora-2': SORA_TIMES,
  'sora-2/pro': SORA_TIMES,
};

const DEFAULT_VIDEO_TIME = seconds(300);

/** Returns how long the service needs to make a film. `clipSeconds` is the length of the film itself. */
export function expectedVideoTime(model: string, clipSeconds: string | number): ProgressConfig {
  const times = lookUp(videoGenerationTimes, model) ?? {};
  // Some models make films of only one length, whatever length was requested.
  return lookUp(times, String(clipSeconds)) ?? times[5] ?? Object.values(times)[0] ?? DEFAULT_VIDEO_TIME;
}
