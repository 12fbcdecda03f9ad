// The buttons that the service offers for a finished picture: a larger copy, a variation, the same once more.
import { labelOfButton } from '~/messages/message/buttonLabels';
import { SECOND_MS } from '~/messages/progress/generationTimes';
import { regenerateImage } from '../imageApi';
import type { GalleryItem } from '../types';
import { placeOrders } from './pictureOrders';

const LARGER_COPY_SECONDS = 10;
const NEW_PICTURE_SECONDS = 40;

/** What is known of the picture that the button belongs to; a link knows nothing but its `buttonId`. */
type ButtonOwner = Pick<GalleryItem, 'buttonId' | 'imageGenerationType' | 'prompt' | 'aspectRatio'>;

/** The picture itself stays; the new one joins it. */
export async function pressPictureButton(value: string, owner: ButtonOwner): Promise<void> {
  const { buttonId, imageGenerationType, prompt = '', aspectRatio } = owner;
  if (!buttonId) return;
  const label = labelOfButton(value);
  const seconds = value.startsWith('U') ? LARGER_COPY_SECONDS : NEW_PICTURE_SECONDS;
  await placeOrders([
    {
      title: [label, imageGenerationType].filter(Boolean).join(' • '),
      maker: imageGenerationType ?? label,
      prompt,
      aspectRatio,
      progressConfig: { time: seconds * SECOND_MS, step: 1 },
      request: () => regenerateImage({ buttonType: value, buttonMessageId: buttonId }),
    },
  ]);
}
