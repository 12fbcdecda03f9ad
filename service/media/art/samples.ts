// The samples of the image models, each drawn after the words that stand beside it.
import { createCanvas, plainPaint } from './canvas';
import type { Sample } from './samples/frame';
import {
  elvenArcher,
  knight,
  physicists,
  readerAtTheWindow,
  scientistsInTime,
  snowboarder,
  studioPortrait,
  trenchCoat,
} from './samples/people';
import { campfire, coffeeShop, futureCity, watchmaker } from './samples/places';
import { constructivistCat, retroCyclist, summerSale } from './samples/posters';
import { illustratorsDesk, pancakes, perfumeOnIce } from './samples/things';

/**
 * Maps the name of an image model to its sample and draws that sample on request. The entries only
 * hold a size and a draw function, so no markup is built until `drawSample` is called.
 */
const SAMPLES: Record<string, Sample> = {
  gpt_image: readerAtTheWindow,
  gpt_image_hight: constructivistCat,
  gpt_image_1_5: coffeeShop,
  gpt_image_1_5_hight: trenchCoat,
  midjourney_7: perfumeOnIce,
  midjourney_6: campfire,
  grok_xai: scientistsInTime,
  flux_pro: studioPortrait,
  flux_schnell: elvenArcher,
  flux_ultra: pancakes,
  flux_kontext_max: futureCity,
  ideogram: retroCyclist,
  ideogram_turbo: summerSale,
  recraft: illustratorsDesk,
  google_nano_banana: snowboarder,
  google_nano_banana_pro: physicists,
  byte_dance_seedream: knight,
  qwen_lora: watchmaker,
};

/**
 * Returns undefined for a name without a sample, which the caller has to handle.
 */
export function drawSample(name: string): { width: number; height: number; drawing: string } | undefined {
  // Checks own keys only, so that a name like "constructor" is not taken for a sample. The cast
  // below relies on this check.
  if (!Object.hasOwn(SAMPLES, name)) return undefined;
  const { width, height, draw } = SAMPLES[name] as Sample;
  // The name seeds the random numbers of the canvas, so a model's sample gets the same ones on
  // each call.
  return { width, height, drawing: draw(createCanvas(name, width, height, plainPaint)) };
}
