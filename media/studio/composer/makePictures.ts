// From what the composer holds to pictures: checks the request, orders it, and gives the words and photos back when
// nothing came of them.
import { type ImageEditMode, recognizeImage } from '~/foundation/api/fileApi';
import { IMAGE_CHAT_ID } from '~/foundation/config/appConstants';
import { storageKeys } from '~/foundation/config/storageKeys';
import { lookUp } from '~/foundation/format/lookUp';
import { localStore } from '~/foundation/native/storage';
import { currentLanguage, translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { generateImage, MAX_CONCURRENT_GENERATIONS, mergeImages } from '~/media/imageApi';
import {
  EDIT_CAPABLE_MODELS,
  getEditMode,
  getMergeType,
  MERGE_CAPABLE_MODELS,
  type MergeType,
} from '~/media/imageModelRules';
import { fillComposer, readDraft } from '~/messages/composer/composerDraft';
import { imageGenerationTimes, SECOND_MS } from '~/messages/progress/generationTimes';
import { getShortChatModelName } from '~/models/modelNames';
import { readSetting, saveSetting } from '~/settings/userSettings';
import { type PictureOrder, placeOrders } from '../pictureOrders';
import { STUDIO_DRAFT_KEY, studioStore } from '../studioStore';
import { getGenerationKind } from './generationModes';
import { type PictureKind, selectedModels } from './imageModelSelection';
import {
  type AttachedPhoto,
  draftOptions,
  releasePhotos,
  returnDraft,
  type TakenDraft,
  takeDraft,
} from './studioDraft';
import { DEFAULT_GENERATION_QUANTITY } from './useQuantity';

const DEFAULT_RATIO = '16:9';

const nameOf = (model: string) => getShortChatModelName(model, 'image') || model;
const filesOf = (photos: readonly AttachedPhoto[]) => photos.map(({ file }) => file);

function readQuantity(): number {
  const stored = Number(localStore.getItem(storageKeys.IMAGE_QUANTITY));
  return Number.isInteger(stored) && stored > 0
    ? Math.min(stored, MAX_CONCURRENT_GENERATIONS)
    : DEFAULT_GENERATION_QUANTITY;
}

/** The service draws in the shape that it has stored, so a new choice must have reached it. */
async function settleRatio(): Promise<void> {
  const chosen = readSetting('imageAspectRatio');
  if (chosen) await saveSetting('imageAspectRatio', chosen);
}

interface Wish {
  prompt: string;
  photos: readonly AttachedPhoto[];
  model: string;
}

function orderOf(kind: PictureKind, wish: Wish): PictureOrder {
  const { prompt, model } = wish;
  const aspectRatio = readSetting('imageAspectRatio') ?? DEFAULT_RATIO;
  const common = { prompt, words: prompt, isPromptKept: true, maker: nameOf(model), aspectRatio };
  if (kind === 'edit') return { ...common, ...editOf(wish, getEditMode(model)) };
  if (kind === 'merge') return { ...common, ...mergeOf(wish, getMergeType(model)) };
  const isImprovedPrompt = localStore.getItem(storageKeys.IS_PROMPT_IMPROVED) === 'true';
  return {
    ...common,
    isPromptKept: !isImprovedPrompt,
    title: nameOf(model),
    progressConfig: lookUp(imageGenerationTimes, model) ?? { time: 20 * SECOND_MS, step: 1 },
    async request() {
      await settleRatio();
      const results = await generateImage({ model, prompt, isImprovedPrompt });
      return results.find(({ error }) => error?.message) ?? results[0];
    },
  };
}

function editOf({ prompt, photos, model }: Wish, mode: ImageEditMode, version?: string) {
  return {
    title: `${translate('image:edit')} (${nameOf(model)})`,
    progressConfig: imageGenerationTimes[mode] ?? lookUp(imageGenerationTimes, model),
    async request() {
      await settleRatio();
      const files = filesOf(photos);
      const lang = currentLanguage();
      return recognizeImage({ mode, chatContextId: IMAGE_CHAT_ID, lang, files, version, caption: prompt });
    },
  };
}

function mergeOf({ prompt, photos, model }: Wish, type: MergeType) {
  return {
    title: `${translate('common:merge')} (${nameOf(model)})`,
    progressConfig: imageGenerationTimes[type] ?? lookUp(imageGenerationTimes, model),
    async request() {
      await settleRatio();
      return mergeImages({ type, files: filesOf(photos), lang: currentLanguage(), caption: prompt });
    },
  };
}

/** Several chosen models may together be more than the limit: then they run alone. */
function hasRoomFor(count: number, hasSeveralModels: boolean): boolean {
  const running = studioStore.getState().cards.length;
  if (running + count <= MAX_CONCURRENT_GENERATIONS || (hasSeveralModels && running === 0)) return true;
  toasts.loadingToast(translate('chat:wait_last_message'));
  return false;
}

/** Nothing when the request is refused; the user has been told why. */
function planOrders(prompt: string, photos: readonly AttachedPhoto[]): PictureOrder[] | undefined {
  const kind = getGenerationKind(null, photos.length) as PictureKind;
  const models = selectedModels(kind);
  const [first = ''] = models;
  const batch = models.length > 1 ? models : new Array<string>(readQuantity()).fill(first);
  if (!hasRoomFor(batch.length, models.length > 1)) return undefined;
  return batch.map((model) => orderOf(kind, { prompt, photos, model }));
}

async function orderFrom(draft: TakenDraft, orders: readonly PictureOrder[]): Promise<void> {
  if (await placeOrders(orders)) releasePhotos(draft.photos);
  else returnDraft(draft);
}

/** False when nothing was started: everything then stays as it is. */
export function makePictures(): boolean {
  const { photos } = draftOptions.getState();
  const words = readDraft(STUDIO_DRAFT_KEY).trim();
  if (!words && photos.length === 0) return false;
  if (!words && photos.length === 1) {
    toasts.attentionToast(translate('image:describe_what_to_change'));
    return false;
  }
  const orders = planOrders(words || translate('image:merge_photos'), photos);
  if (!orders) return false;
  void orderFrom(takeDraft(), orders);
  return true;
}

/** A change of the attached photo by a model that the user named himself. */
export function editPhoto(prompt: string, version: string, mode: ImageEditMode): boolean {
  if (!hasRoomFor(1, false)) return false;
  const draft = takeDraft();
  const model = EDIT_CAPABLE_MODELS.find((candidate) => getEditMode(candidate) === mode) ?? '';
  const wish = { prompt, photos: draft.photos, model };
  void orderFrom({ ...draft, text: prompt }, [{ ...orderOf('edit', wish), ...editOf(wish, mode, version) }]);
  return true;
}

/** The same for several photos. */
export function mergePhotos(type: MergeType, prompt = ''): boolean {
  if (type === 'fashion' || type === 'faceswap') return fitPictures(type);
  if (!hasRoomFor(1, false)) return false;
  const draft = takeDraft();
  const model = MERGE_CAPABLE_MODELS.find((candidate) => getMergeType(candidate) === type) ?? '';
  void orderFrom({ ...draft, text: prompt }, [orderOf('merge', { prompt, photos: draft.photos, model })]);
  return true;
}

/**
 * Two photos whose places say what is done with them: the first one's face into the second, the first one's person into
 * the second's clothes. Further ones may follow at once, so the mode stays.
 */
const fittings = {
  fashion: { title: 'image:try_on_clothes', refusal: 'image:try_on_clothes_error_count', seconds: 35 },
  faceswap: { title: 'image:change_face', refusal: 'image:faceswap_error_count', seconds: 15 },
} as const;

export function fitPictures(type: keyof typeof fittings, { isReversed = false } = {}): boolean {
  const { title, refusal, seconds } = fittings[type];
  const { photos } = draftOptions.getState();
  if (photos.length !== 2) {
    toasts.errorToast(translate(refusal));
    return false;
  }
  const files = filesOf(isReversed ? [...photos].reverse() : photos);
  const name = translate(title);
  const order: PictureOrder = {
    title: name,
    maker: name,
    prompt: '',
    progressConfig: { time: seconds * SECOND_MS, step: 1 },
    async request() {
      const result = await mergeImages({ type, files, lang: currentLanguage() });
      // Nobody chose the model: what was done says more.
      return { ...result, imageGenerationType: name };
    },
  };
  void orderFrom(takeDraft({ keepsMode: true, keepsText: true }), [order]);
  return true;
}

/** A message of a chat that turned out to ask for a picture. Its words are kept when they can't be followed now. */
export async function makeFromMessage(prompt: string): Promise<void> {
  const orders = planOrders(prompt, []);
  const hasMade = orders && (await placeOrders(orders));
  if (!hasMade) fillComposer(prompt, STUDIO_DRAFT_KEY);
}
