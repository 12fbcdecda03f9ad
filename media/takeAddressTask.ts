// What a link asks the chat page to do with a picture. The address is cleared before anything starts: neither a reload
// nor the way back does it again, and some of it is paid for.
import { useEffect } from 'react';
import { IMAGE_CHAT_ID, VIDEO_CHAT_ID } from '~/foundation/config/appConstants';
import { CHAT_ID_PARAM } from '~/foundation/config/queryKeys';
import { safeImageSource } from '~/foundation/format/safeHref';
import { currentSearch, onSearchChange, setQueryParams } from '~/foundation/shell/address';
import { sayFailure } from '~/foundation/ui/missingParts';
import { handOverToVideo } from './videoHandOver';

interface AddressTask {
  chatId: number;
  /** A picture to work on, or to look at. */
  url?: string;
  imageUrl?: string;
  buttonType?: string;
  buttonId?: string;
  prompt?: string;
}

const KEYS = { url: null, button_type: null, button_id: null, image_url: null, prompt: null };

/** Reads the task out of the address, once. */
export function takeAddressTask(): AddressTask | undefined {
  const query = new URLSearchParams(currentSearch());
  if (!Object.keys(KEYS).some((key) => query.has(key))) return undefined;
  setQueryParams(KEYS);
  return {
    chatId: Number(query.get(CHAT_ID_PARAM)),
    url: safeImageSource(query.get('url')),
    imageUrl: safeImageSource(query.get('image_url')),
    buttonType: query.get('button_type') ?? undefined,
    buttonId: query.get('button_id') ?? undefined,
    prompt: query.get('prompt') ?? undefined,
  };
}

async function carryOut(
  { chatId, url, imageUrl, buttonType, buttonId, prompt }: AddressTask,
  onShow: (url: string) => void,
) {
  if (chatId === VIDEO_CHAT_ID) {
    await handOverToVideo({ imageUrl, prompt });
    return;
  }
  if (url && chatId !== IMAGE_CHAT_ID) onShow(url);
  const isForStudio = url && chatId === IMAGE_CHAT_ID;
  if (!isForStudio && !(buttonType && buttonId)) return;
  const [{ attachPhotoAt }, { pressPictureButton }, { loadFirstPage }] = await Promise.all([
    import('./studio/galleryPhotos'),
    import('./studio/pressButton'),
    import('./studio/picturePages'),
  ]);
  if (isForStudio) await attachPhotoAt(url);
  if (buttonType && buttonId) {
    await pressPictureButton(buttonType, { buttonId });
    // A link doesn't say what the picture shows; the service's list does.
    await loadFirstPage();
  }
}

/** Whatever needs code of its own fetches that before it does anything: a second try does nothing twice. */
function start(task: AddressTask, onShow: (url: string) => void): void {
  carryOut(task, onShow).catch((failure) => sayFailure(failure, () => start(task, onShow)));
}

/** For the chat page. `onShow` shows a picture over whatever chat is open. */
export function useAddressTasks(onShow: (url: string) => void): void {
  useEffect(() => {
    const look = () => {
      const task = takeAddressTask();
      if (task) start(task, onShow);
    };
    look();
    return onSearchChange(look);
  }, [onShow]);
}
