// Checks the draft in the studio's composer, and orders the pictures that it describes.
import type { ImageEditMode } from '~/foundation/api/fileApi';
import { getPlatformCode } from '~/foundation/config/platformInfo';
import { storageKeys } from '~/foundation/config/storageKeys';
import { lookUp } from '~/foundation/format/lookUp';
import { localStore } from '~/foundation/native/storage';
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { MAX_CONCURRENT_GENERATIONS } from '~/media/imageApi';
import {
  EDIT_CAPABLE_MODELS,
  getEditMode,
  getMergeType,
  MERGE_CAPABLE_MODELS,
  type MergeType,
} from '~/media/imageModelRules';
import { readDraft } from '~/messages/composer/composerDraft';
import { imageGenerationTimes, SECOND_MS } from '~/messages/progress/generationTimes';
import { getShortChatModelName } from '~/models/modelNames';
import { readPictureQuantity } from '~/settings/pictureQuantity';
import { type NewOrder, orderPictures, refuseRequest, repeatRequest } from '../pictureOrders';
import { ordersInProgressOfThisBrowserTab, type PictureRequest } from '../pictureRequests';
import { STUDIO_DRAFT_KEY } from '../studioStore';
import { getGenerationKind } from './generationModes';
import { type PictureKind, selectedModels } from './imageModelSelection';
import { keepStudioDraft } from './keptStudioDraft';
import { draftOptionsStore, readDraftAspectRatio, readDraftPhotos, takeStudioDraft } from './studioDraft';

const DEFAULT_RATIO = '16:9';

const imageModelNameOf = (model: string) => getShortChatModelName(model, 'image') || model;

interface PictureOptions {
  prompt: string;
  model: string;
  shape?: string;
  /**
   * The service's number for this kind of client (`getPlatformCode`). Set only for requests that begin in a chat or in
   * `PhotoEditor`.
   */
  from?: number;
}

function createPictureOrder(
  kind: PictureKind,
  { prompt, model, shape = DEFAULT_RATIO, from }: PictureOptions,
): NewOrder {
  const common = { prompt, maker: imageModelNameOf(model), aspectRatio: shape };
  if (kind === 'edit') return { ...common, ...editWith(model, getEditMode(model)) };
  if (kind === 'merge') return { ...common, ...mergeWith(model, getMergeType(model), from) };
  const isImprovedPrompt = localStore.getItem(storageKeys.IS_PROMPT_IMPROVED) === 'true';
  return {
    ...common,
    task: { kind: 'create', model, isImprovedPrompt, from },
    title: imageModelNameOf(model),
    progressConfig: lookUp(imageGenerationTimes, model) ?? { time: 20 * SECOND_MS, step: 1 },
  };
}

const editWith = (model: string, mode: ImageEditMode, version?: string) => ({
  task: { kind: 'edit', mode, version } as const,
  title: `${translate('image:edit')} (${imageModelNameOf(model)})`,
  progressConfig: imageGenerationTimes[mode] ?? lookUp(imageGenerationTimes, model),
});

const mergeWith = (model: string, type: MergeType, from?: number) => ({
  task: { kind: 'merge', type, from } as const,
  title: `${translate('common:merge')} (${imageModelNameOf(model)})`,
  progressConfig: imageGenerationTimes[type] ?? lookUp(imageGenerationTimes, model),
});

/**
 * Shows a message and returns false if too many pictures are in progress. A request to several models may exceed
 * the limit by itself, so it is accepted if no other picture is in progress.
 */
function checkRoomFor(count: number, hasSeveralModels = false): boolean {
  const running = ordersInProgressOfThisBrowserTab().length;
  if (running + count <= MAX_CONCURRENT_GENERATIONS || (hasSeveralModels && running === 0)) return true;
  toasts.loadingToast(translate('chat:wait_last_message'));
  return false;
}

function planOrders(prompt: string, photoCount: number, from?: number) {
  const kind = getGenerationKind(null, photoCount) as PictureKind;
  const models = selectedModels(kind);
  const batch =
    models.length > 1 ? models : models.flatMap((model) => new Array<string>(readPictureQuantity()).fill(model));
  const shape = readDraftAspectRatio();
  return { models, orders: batch.map((model) => createPictureOrder(kind, { prompt, model, shape, from })) };
}

/** Orders the pictures of the composer's draft. If nothing can be ordered, returns false and keeps the draft. */
export function makePictures(): boolean {
  const photoCount = readDraftPhotos().length;
  const words = readDraft(STUDIO_DRAFT_KEY).trim();
  if (!words && photoCount === 0) return false;
  if (!words && photoCount === 1) {
    toasts.attentionToast(translate('image:describe_what_to_change'));
    return false;
  }
  const { models, orders } = planOrders(words || translate('image:merge_photos'), photoCount);
  if (!checkRoomFor(orders.length, models.length > 1)) return false;
  void orderPictures(orders, { ...takeStudioDraft(), models });
  return true;
}

/**
 * Orders a changed copy of the attached photo, with the model that the user has picked in `PhotoEditor`. `mode` and
 * `version` are the service's names for this model. Returns false if too many pictures are in progress.
 */
export function editPhoto(prompt: string, version: string, mode: ImageEditMode): boolean {
  if (!checkRoomFor(1)) return false;
  const model = EDIT_CAPABLE_MODELS.find((candidate) => getEditMode(candidate) === mode) ?? '';
  const order = {
    ...createPictureOrder('edit', { prompt, model, shape: readDraftAspectRatio() }),
    ...editWith(model, mode, version),
  };
  void orderPictures([order], { ...takeStudioDraft(), text: prompt });
  return true;
}

/**
 * Orders one picture made from the attached photos, with the model or the task that the user has picked in
 * `PhotoEditor`. Returns false if nothing can be ordered.
 */
export function mergePhotos(type: MergeType, prompt = ''): boolean {
  const from = getPlatformCode();
  if (type === 'fashion' || type === 'faceswap') return orderTryOnOrFaceSwap(type, { from });
  if (!checkRoomFor(1)) return false;
  const model = MERGE_CAPABLE_MODELS.find((candidate) => getMergeType(candidate) === type) ?? '';
  void orderPictures([createPictureOrder('merge', { prompt, model, shape: readDraftAspectRatio(), from })], {
    ...takeStudioDraft(),
    text: prompt,
  });
  return true;
}

/**
 * Tasks for exactly two photos. The order in which the service receives the photos matters: the face from the first
 * photo goes into the second one (`faceswap`), or the person in the first photo gets the clothes from the second one
 * (`fashion`). The studio stays in the chosen mode after sending, because the user may go on with other photos.
 */
const twoPhotoTasks = {
  fashion: { title: 'image:try_on_clothes', refusal: 'image:try_on_clothes_error_count', seconds: 35 },
  faceswap: { title: 'image:change_face', refusal: 'image:faceswap_error_count', seconds: 15 },
} as const;

/**
 * Orders a picture with other clothes or another face. Returns false if the user hasn't attached exactly two photos.
 * With `isReversed`, the second photo is sent first.
 */
export function orderTryOnOrFaceSwap(
  type: keyof typeof twoPhotoTasks,
  { isReversed = false, from }: { isReversed?: boolean; from?: number } = {},
): boolean {
  const { title, refusal, seconds } = twoPhotoTasks[type];
  if (readDraftPhotos().length !== 2 || draftOptionsStore.getState().isFirstMissing) {
    toasts.errorToast(translate(refusal));
    return false;
  }
  const order: NewOrder = {
    task: { kind: 'fit', type, isReversed, from },
    title: translate(title),
    prompt: '',
    progressConfig: { time: seconds * SECOND_MS, step: 1 },
  };
  // Without `shape`, the picture gets the aspect ratio of its photos.
  void orderPictures([order], { ...takeStudioDraft({ keepsMode: true, keepsText: true }), shape: undefined });
  return true;
}

/** Orders the missing pictures of a failed or late request again, unless too many pictures are in progress. */
export function repeatRequestIfPossible(request: PictureRequest): void {
  const hasSeveralModels = (request.draft?.models?.length ?? 1) > 1;
  if (checkRoomFor(request.orders.length, hasSeveralModels)) void repeatRequest(request);
}

/**
 * Orders the pictures that a chat's message has asked for. If too many pictures are in progress, orders nothing. The
 * user then finds the request in the studio, and can send it again.
 */
export async function makePicturesFromMessage(prompt: string, photoIds: readonly string[]): Promise<void> {
  void keepStudioDraft();
  const { models, orders } = planOrders(prompt, photoIds.length, getPlatformCode());
  const draft = { text: prompt, textLeft: '', photoIds, mode: null, shape: readDraftAspectRatio(), models };
  if (checkRoomFor(orders.length, models.length > 1)) await orderPictures(orders, draft);
  else await refuseRequest(orders, draft);
}
