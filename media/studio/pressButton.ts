// The buttons that the service offers for a finished picture: a larger copy, a variation, the same once more.
import { labelOfButton } from '~/messages/message/buttonLabels';
import { SECOND_MS } from '~/messages/progress/generationTimes';
import type { GalleryItem } from '../types';
import { refreshPictures } from './pictureList';
import { orderPictures } from './pictureOrders';
import { openOrdersOf, type PictureOrder, pictureRequests } from './pictureRequests';

const LARGER_COPY_SECONDS = 10;
const NEW_PICTURE_SECONDS = 40;

/** What is known of the picture that the button belongs to; a link knows nothing but its `buttonId`. */
type ButtonOwner = Pick<GalleryItem, 'buttonId' | 'imageGenerationType' | 'title' | 'prompt' | 'aspectRatio'>;

/** The picture itself stays; the new one joins it. */
export async function pressPictureButton(value: string, owner: ButtonOwner): Promise<void> {
  const { buttonId, imageGenerationType, prompt = '', aspectRatio } = owner;
  if (!buttonId) return;
  const label = labelOfButton(value);
  const shownMaker = owner.title ?? imageGenerationType;
  const seconds = value.startsWith('U') ? LARGER_COPY_SECONDS : NEW_PICTURE_SECONDS;
  await orderPictures([
    {
      title: [label, shownMaker].filter(Boolean).join(' • '),
      maker: shownMaker,
      prompt,
      aspectRatio,
      progressConfig: { time: seconds * SECOND_MS, step: 1 },
      task: { kind: 'button', buttonType: value, buttonMessageId: buttonId, sourceMaker: imageGenerationType },
    },
  ]);
}

/** For a link, which may be opened again while the service is still at work for it, here or in another window. */
export async function pressButtonOnce(value: string, buttonId: string): Promise<void> {
  const isSame = ({ task }: PictureOrder) =>
    task.kind === 'button' && task.buttonType === value && String(task.buttonMessageId) === buttonId;
  if (openOrdersOf(pictureRequests.read()).some(isSame)) return;
  await pressPictureButton(value, { buttonId });
  // A link doesn't say what the picture shows; the service's list does.
  await refreshPictures();
}
