// Asks the service for pictures. Each order has its card while it runs, and ends as a picture or as a message that tells
// why there is none.
import { randomUuid } from '~/foundation/format/randomUuid';
import { sleep } from '~/foundation/format/sleep';
import { HttpError } from '~/foundation/http/httpError';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { clearProgressEntries } from '~/messages/progress/generationProgress';
import type { ProgressConfig } from '~/messages/progress/generationTimes';
import type { ImageResult } from '../imageApi';
import { findNewestId, placeOrder, type Trace } from '../placeOrder';
import type { GalleryItem, ProcessingItem } from '../types';
import { loadFirstPage } from './picturePages';
import { addCards, settleCard } from './studioStore';
import { forgetOrder, rememberOrder } from './unfinishedPictures';

export interface PictureOrder {
  /** The text on its card. */
  title: string;
  progressConfig?: ProgressConfig;
  aspectRatio?: string;
  prompt: string;
  /** What the user wrote for it. */
  words?: string;
  /** The service may put the description into other words, or has none. */
  isPromptKept?: boolean;
  /** Stands in where the answer doesn't name what made the picture. */
  maker: string;
  request: () => Promise<ImageResult | undefined>;
}

const BETWEEN_STARTS_MS = 850;

/** Resolves with whether at least one picture came of it. Their cards are there at once. */
export async function placeOrders(orders: readonly PictureOrder[]): Promise<boolean> {
  const cards = orders.map(({ title, progressConfig, aspectRatio }): ProcessingItem => {
    return { id: randomUuid(), isProcessing: true, modelName: title, progressConfig, aspectRatio };
  });
  addCards(cards);
  // From now on a reload may cost neither the words nor the picture.
  for (const [index, { id }] of cards.entries()) rememberOrder(id, orders[index]?.words);
  const newestId = findNewestId('image');
  const ends = orders.map(async (order, index) => {
    if (index > 0) await sleep(index * BETWEEN_STARTS_MS);
    return carryOut(order, cards[index]?.id ?? '', newestId);
  });
  return (await Promise.all(ends)).includes(true);
}

async function carryOut(order: PictureOrder, cardId: string, newestId: Promise<number>): Promise<boolean> {
  const { prompt, words, isPromptKept, progressConfig } = order;
  try {
    const trace: Trace = {
      mediaType: 'image',
      newestId: await newestId,
      prompt: isPromptKept ? prompt.trim() : undefined,
      workMs: progressConfig?.time,
    };
    rememberOrder(cardId, words, trace);
    const picture = await placeOrder(trace, () => askForPicture(order));
    settleCard(cardId, picture);
    // Nothing can be asked about a picture whose id isn't known: the service's own list has it.
    if (!picture) await loadFirstPage();
    return true;
  } catch (failure) {
    settleCard(cardId);
    toastFailure(failure, 'common:unknown_error_repeat');
    return false;
  } finally {
    forgetOrder(cardId);
    clearProgressEntries(cardId);
  }
}

/** An answer without a picture is a refusal, whatever its status. */
async function askForPicture(order: PictureOrder): Promise<GalleryItem | undefined> {
  const result = await order.request();
  if (!result?.imageUrl || result.error?.message) throw new HttpError(422, result?.error);
  return toPicture(order, result);
}

/** The number that buttons name a picture by is its id too. */
function pictureIdOf({ id, buttonMessageId }: ImageResult): number | undefined {
  const number = Number(id ?? buttonMessageId ?? Number.NaN);
  return Number.isSafeInteger(number) && number > 0 ? number : undefined;
}

function toPicture({ prompt, maker, aspectRatio }: PictureOrder, result: ImageResult): GalleryItem | undefined {
  const id = pictureIdOf(result);
  if (id === undefined) return undefined;
  return {
    id,
    mediaType: 'image',
    imageUrl: result.imageUrl,
    imageUrl500px: result.imageUrl,
    prompt,
    aspectRatio,
    imageGenerationType: result.imageGenerationType ?? maker,
    buttons: result.buttons ?? [],
    buttonId: result.buttonMessageId,
    createdAt: new Date(),
  };
}
