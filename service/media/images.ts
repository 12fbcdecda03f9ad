// The routes that make pictures: from a description, from other pictures, and with the buttons of a finished picture.
import { setTimeout as sleep } from 'node:timers/promises';
import { Hono } from 'hono';
import { z } from 'zod';
import { withBusinessPlan } from '../account/business';
import { requireSession } from '../account/sessions';
import { failureMessage, ServiceFailure } from '../failure';
import { IMAGE_MODELS, lowestCost, type ModelFacts, plansWithModel } from '../model/modelTables';
import { spendRequests } from '../payment/spending';
import { readBody, readForm } from '../request';
import type { Account, ServiceEnv, ServiceState, StoredPicture } from '../state';
import type { StoredMedia } from '../types';
import { drawPicture, drawVariants, mergePictures } from './drawnPicture';
import { addToGallery } from './gallery';
import { readSentPicture, storePicture } from './pictures';

/** About a tenth of the real models' time: enough to see the progress, but not a long wait. */
const WORK_MS = { quick: 2500, usual: 5000, careful: 9000 };
const TEST_WORK_MS = 150;

/** The buttons of a picture with four variants. U1 to U4 enlarge one variant. The others make four new variants. */
export const GRID_BUTTONS = ['U1', 'U2', 'U3', 'U4', '🔄', 'V1', 'V2', 'V3', 'V4'];
const LARGE_BUTTONS = [
  '🪄 Vary (Subtle)',
  '🪄 Vary (Strong)',
  '🔍 Zoom Out 2x',
  '🔍 Zoom Out 1.5x',
  '⬅️',
  '➡️',
  '⬆️',
  '⬇️',
  'animate_photo',
  'edit_photo',
];
const PLAIN_BUTTONS = ['repeat', 'animate_photo', 'edit_photo'];

/** Adds a few words to a description, in place of an AI model that would improve the description. */
const improve = (text: string) => `${text}, soft light, fine detail`;

const REFUSED = /\b(?:nude|gore|weapon)|обнаж|расчлен|оружи/i;

/** For each type of request that merges pictures: the model that does it. */
const MERGES = new Map([
  ['merge_gpt', 'GPT_IMAGE'],
  ['merge_gpt_high', 'GPT_IMAGE_HIGH'],
  ['merge_gpt_1_5', 'GPT_IMAGE_1_5'],
  ['merge_gpt_1_5_high', 'GPT_IMAGE_1_5_HIGH'],
  ['merge_google_nano_banana', 'GOOGLE-nano-banana'],
  ['merge_google_nano_banana_pro', 'GOOGLE-nano-banana-pro'],
  ['merge_qwen_lora', 'QWEN-lora'],
  ['faceswap', 'GPT_IMAGE_1_5'],
  ['fashion', 'GPT_IMAGE_1_5'],
]);

const ORIGINALS = ['originalFile', 'secondOriginalFile', 'thirdOriginalFile', 'fourthOriginalFile'] as const;

/** Tells whether a model makes four variants in one picture. */
export const isGridModel = (id: string) => id.startsWith('MIDJOURNEY');

/** Returns the aspect ratio that the user has chosen for new pictures, or "16:9". */
export const chosenAspectRatioOf = ({ user }: Account) => {
  const ratio = String(user.settings.imageAspectRatio ?? '');
  return /^\d+:\d+$/.test(ratio) ? ratio : '16:9';
};

/** Returns the model. Throws if it doesn't exist, or if the account's plan doesn't include it. */
export function requireMediaModel(
  state: ServiceState,
  account: Account,
  id: string,
  models: readonly ModelFacts[] = IMAGE_MODELS,
): ModelFacts {
  const facts = models.find((model) => model.id === id);
  if (!facts) throw new ServiceFailure(400, 'unknown_model');
  const plan = withBusinessPlan(state, account).subscription?.type ?? 'free';
  if (!plansWithModel(facts)[plan]) throw new ServiceFailure(403, 'model_not_in_plan', 'CanNotChangeGPTModel');
  return facts;
}

/** Waits for a while, as if the model were making a picture. */
export function simulateWork(state: ServiceState, facts: ModelFacts): Promise<void> {
  const cost = lowestCost(facts);
  const usual = cost < 5 ? WORK_MS.quick : cost < 30 ? WORK_MS.usual : WORK_MS.careful;
  return sleep(state.options.control ? TEST_WORK_MS : usual);
}

interface NewPicture {
  picture: StoredPicture;
  prompt: string;
  facts: ModelFacts;
  aspectRatio: string;
  buttons?: string[];
  /** The pictures that this one was made from. */
  originals?: StoredPicture[];
}

/** Stores a picture that a model has made, and adds it to the account's gallery. */
export function addPictureToGallery(state: ServiceState, account: Account, made: NewPicture): StoredMedia {
  const { picture, prompt, facts, aspectRatio, buttons = PLAIN_BUTTONS, originals = [] } = made;
  const imageUrl = storePicture(state, picture);
  const media = addToGallery(account, {
    mediaType: 'image',
    imageUrl,
    // The small picture has its own address, so that a browser must load it separately, as from the real service.
    imageUrl500px: storePicture(state, picture),
    prompt,
    aspectRatio,
    imageGenerationType: facts.name,
    buttons,
  });
  media.buttonId = media.id;
  originals.forEach((original, index) => {
    const field = ORIGINALS[index];
    if (field) media[field] = { uploadUrl: storePicture(state, original) };
  });
  return media;
}

/** Returns the body of the response for a finished picture. Only the response of `/image/generate` also has an id. */
export const toPictureResponseBody = ({ imageUrl, buttons, buttonId, imageGenerationType, prompt }: StoredMedia) => ({
  imageUrl,
  buttons,
  buttonMessageId: String(buttonId),
  imageGenerationType,
  description: prompt,
});

const generation = z.object({
  text: z.string().trim().min(1, 'empty_message'),
  generationType: z.string(),
  version: z.string().optional(),
  isImprovedPrompt: z.boolean(),
});

const buttonPress = z.object({ buttonType: z.string().min(1), buttonMessageId: z.union([z.string(), z.number()]) });

/** Returns the routes that make new pictures. */
export function imageRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  const routes = new Hono<ServiceEnv>();
  /** The seed of each drawn picture. With the same seed, one of its variants can be drawn again in full size. */
  const attempts = new WeakMap<StoredMedia, string>();

  routes.post('/image/generate', signedIn, async (c) => {
    const { text, generationType, version, isImprovedPrompt } = await readBody(c, generation);
    const { account } = c.var;
    const facts = requireMediaModel(state, account, [generationType, version].filter(Boolean).join('-'));
    const aspectRatio = chosenAspectRatioOf(account);
    spendRequests(state, account, lowestCost(facts), 'photo');
    await simulateWork(state, facts);
    if (REFUSED.test(text)) return c.json([{ error: { message: failureMessage(c, 'picture_refused') } }]);

    const wish = { ratio: aspectRatio, model: facts.id };
    // Changes with each picture, so that the same description doesn't give the same picture again.
    const attempt = `${account.gallery.length} `;
    const media = addPictureToGallery(state, account, {
      picture: isGridModel(facts.id) ? drawVariants(text, wish, attempt) : drawPicture(text, wish, attempt),
      prompt: isImprovedPrompt ? improve(text) : text,
      facts,
      aspectRatio,
      buttons: isGridModel(facts.id) ? GRID_BUTTONS : PLAIN_BUTTONS,
    });
    attempts.set(media, attempt);
    return c.json([{ id: media.id, ...toPictureResponseBody(media) }]);
  });

  routes.post('/image/regenerate', signedIn, async (c) => {
    const { buttonType, buttonMessageId } = await readBody(c, buttonPress);
    const { account } = c.var;
    const source = account.gallery.find(({ buttonId }) => buttonId === Number(buttonMessageId));
    const facts = IMAGE_MODELS.find(({ name }) => name === source?.imageGenerationType);
    if (!source || !facts) throw new ServiceFailure(404, 'unknown_picture');
    spendRequests(state, account, lowestCost(facts), 'photo');
    await simulateWork(state, facts);

    const { prompt, aspectRatio } = source;
    const wish = { ratio: aspectRatio, model: facts.id };
    const isLarger = buttonType.startsWith('U');
    const makesGrid = isGridModel(facts.id) && !isLarger;
    const variant = isLarger
      ? (attempts.get(source) ?? '') + buttonType.slice(1)
      : `${buttonType} ${account.gallery.length} `;
    const media = addPictureToGallery(state, account, {
      picture: makesGrid ? drawVariants(prompt, wish, variant) : drawPicture(prompt, wish, variant),
      prompt,
      facts,
      aspectRatio,
      buttons: makesGrid ? GRID_BUTTONS : isLarger ? LARGE_BUTTONS : PLAIN_BUTTONS,
    });
    attempts.set(media, variant);
    return c.json(toPictureResponseBody(media));
  });

  routes.post('/file/merge', signedIn, async (c) => {
    const form = await readForm(c);
    const { account } = c.var;
    const facts = requireMediaModel(state, account, MERGES.get(String(form.get('type'))) ?? '');
    const pictures = await Promise.all(form.getAll('images').map((file) => readSentPicture(state, file)));
    if (pictures.length < 2 || pictures.length > ORIGINALS.length) throw new ServiceFailure(400, 'not_a_picture');
    spendRequests(state, account, lowestCost(facts), 'photo');
    const aspectRatio = chosenAspectRatioOf(account);
    await simulateWork(state, facts);
    const media = addPictureToGallery(state, account, {
      picture: mergePictures(pictures, aspectRatio),
      prompt: String(form.get('caption') ?? ''),
      facts,
      aspectRatio,
      originals: pictures,
    });
    return c.json(toPictureResponseBody(media));
  });

  return routes;
}
