// What the composer's send button does in each mode.
import { readAttachments } from '~/attachments/attachments';
import { openChat } from '~/chat/chatAddress';
import { VIDEO_CHAT_ID } from '~/foundation/config/appConstants';
import { translate } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { handOverToVideo } from '~/media/videoHandOver';
import { readDraft } from '~/messages/composer/composerDraft';
import { defaultModelOf, onNewDefaultModel } from '~/models/defaultModel';
import { modelsStore } from '~/models/modelsStore';
import { STUDIO_DRAFT_KEY } from '../studioStore';
import { configOf, type GenerationMode } from './generationModes';
import { fitPictures, makePictures } from './makePictures';
import { draftOptions, readPhotos, takeDraft } from './studioDraft';

export function canSend({ mode, photoCount, text }: { mode: GenerationMode | null; photoCount: number; text: string }) {
  const { minFiles, hidesText = false } = configOf(mode);
  return photoCount >= minFiles && (hidesText || photoCount > 0 || /\S/.test(text));
}

onNewDefaultModel('video', () => draftOptions.setState({ videoModel: undefined }));

export const videoModelOf = (chosen?: string): string =>
  chosen ||
  defaultModelOf(userStore.getState().user, 'video') ||
  modelsStore.getState().lists?.video.actual[0]?.model ||
  '';

/** The photo goes to the tab that makes films, with what is to happen in it. */
async function handPhotoOver(): Promise<void> {
  const { videoModel } = draftOptions.getState();
  if (readPhotos().length !== 1) {
    toasts.errorToast(translate('image:exactly_one_image_for_animation'));
    return;
  }
  const {
    text,
    photoIds: [photo],
  } = takeDraft();
  const prompt = text.trim() || translate('chat:animate_photo');
  await handOverToVideo({ photo, model: videoModelOf(videoModel), prompt });
  openChat({ chatId: VIDEO_CHAT_ID });
}

export function sendDraft(): void {
  const { mode } = draftOptions.getState();
  const { pictures, coming } = readAttachments(STUDIO_DRAFT_KEY);
  if (coming > 0 || !canSend({ mode, photoCount: pictures.length, text: readDraft(STUDIO_DRAFT_KEY) })) return;
  if (mode === 'animate') void handPhotoOver();
  else if (mode === 'try_on') fitPictures('fashion');
  // The composer asks for the photo first and for its new face second.
  else if (mode === 'faceswap') fitPictures('faceswap', { isReversed: true });
  else makePictures();
}
