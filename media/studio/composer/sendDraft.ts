// What the composer's send button does in each mode.
import { havePhotosJustReturned, readAttachments } from '~/attachments/attachments';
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
import { type GenerationMode, modeConfigOf } from './generationModes';
import { makePictures, orderTryOnOrFaceSwap } from './makePictures';
import { draftOptionsStore, readDraftPhotos, takeStudioDraft } from './studioDraft';

/** Tells whether the studio's draft contains the photos and text that its mode needs. */
export function canSend({ mode, photoCount, text }: { mode: GenerationMode | null; photoCount: number; text: string }) {
  const { minFiles, hidesText = false } = modeConfigOf(mode);
  return photoCount >= minFiles && (hidesText || photoCount > 0 || /\S/.test(text));
}

onNewDefaultModel('video', () => draftOptionsStore.setState({ videoModel: undefined }));

/** Returns the chosen model for a film, or else the default model, or else the first one in the list. */
export const videoModelOf = (chosen?: string): string =>
  chosen ||
  defaultModelOf(userStore.getState().user, 'video') ||
  modelsStore.getState().lists?.video.actual[0]?.model ||
  '';

/** Hands the photo over to the video tab, together with the text for the film, and opens that tab. */
async function openVideoTabWithPhoto(): Promise<void> {
  const { videoModel } = draftOptionsStore.getState();
  if (readDraftPhotos().length !== 1) {
    toasts.errorToast(translate('image:exactly_one_image_for_animation'));
    return;
  }
  const {
    text,
    photoIds: [photo],
  } = takeStudioDraft();
  const prompt = text.trim() || translate('chat:animate_photo');
  await handOverToVideo({ photo, model: videoModelOf(videoModel), prompt });
  openChat({ chatId: VIDEO_CHAT_ID });
}

/** Orders what the studio's composer contains. For a film, opens the video tab instead. */
export function sendDraft(): void {
  const { mode } = draftOptionsStore.getState();
  const { pictures, loadingCount } = readAttachments(STUDIO_DRAFT_KEY);
  const text = readDraft(STUDIO_DRAFT_KEY);
  if (loadingCount > 0 || !canSend({ mode, photoCount: pictures.length, text })) return;
  if (!text && havePhotosJustReturned()) return;
  if (mode === 'animate') void openVideoTabWithPhoto();
  else if (mode === 'try_on') orderTryOnOrFaceSwap('fashion');
  // The composer asks for the photo first and for the new face second. The service expects the face first.
  else if (mode === 'faceswap') orderTryOnOrFaceSwap('faceswap', { isReversed: true });
  else makePictures();
}
