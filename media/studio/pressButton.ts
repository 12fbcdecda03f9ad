// Presses the buttons that the service offers for a finished picture: for a larger copy, a variation, or another try.
import { labelOfButton } from '~/messages/message/buttonLabels';
import { SECOND_MS } from '~/messages/progress/generationTimes';
import type { GalleryItem } from '../types';
import { readDraftAspectRatio } from './composer/studioDraft';
import { refreshPictures } from './pictureList';
import { orderPictures } from './pictureOrders';
import { openOrdersOf, type PictureOrder, pictureRequests } from './pictureRequests';

const LARGER_COPY_SECONDS = 10;
const NEW_PICTURE_SECONDS = 40;

/** Describes the picture that the button belongs to. */
type ButtonOwner = Pick<GalleryItem, 'buttonId' | 'imageGenerationType' | 'title' | 'prompt' | 'aspectRatio'>;

const createOrder = (value: string, buttonId: string | number, seconds = NEW_PICTURE_SECONDS) => ({
  title: labelOfButton(value),
  prompt: '',
  progressConfig: { time: seconds * SECOND_MS, step: 1 },
  task: { kind: 'button', buttonType: value, buttonMessageId: buttonId } as const,
});

/**
 * Orders what a button under a picture offers, for example a larger copy or a variation. The new picture is added to
 * the list, and the old one stays.
 */
export async function pressPictureButton(value: string, owner: ButtonOwner): Promise<void> {
  const { buttonId, imageGenerationType, prompt = '', aspectRatio } = owner;
  if (!buttonId) return;
  const order = createOrder(value, buttonId, value.startsWith('U') ? LARGER_COPY_SECONDS : NEW_PICTURE_SECONDS);
  const shownMaker = owner.title ?? imageGenerationType;
  await orderPictures([
    {
      ...order,
      title: `${order.title} • ${shownMaker || 'Image'}`,
      maker: shownMaker,
      prompt,
      aspectRatio,
      cardRatio: readDraftAspectRatio(),
      task: { ...order.task, sourceMaker: imageGenerationType },
    },
  ]);
}

/**
 * Orders what an opened link asks for, in the same way as a click on the picture's button. The user may open the link
 * twice, so nothing is ordered while the same order is still unfinished in any browser tab.
 */
export async function pressButtonOnce(value: string, buttonId: string): Promise<void> {
  const isSame = ({ task }: PictureOrder) =>
    task.kind === 'button' && task.buttonType === value && String(task.buttonMessageId) === buttonId;
  if (openOrdersOf(pictureRequests.read()).some(isSame)) return;
  await orderPictures([createOrder(value, buttonId)]);
  // The link doesn't contain the picture's prompt, so the new picture has none yet. The service's list contains it.
  await refreshPictures();
}
