// The dialog for adding photos from the camera or the device's storage, on phones, on tablets and in narrow windows.
import { type ChangeEvent, useRef } from 'react';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { fetchFile } from '~/foundation/http/fetchFile';
import { isClosedByUser } from '~/foundation/native/closedByUser';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { translate, useLanguage } from '~/foundation/shell/language';
import { BottomSheet } from '~/foundation/ui/controls/BottomSheet';
import { ImageIcon } from '~/foundation/ui/icons/ImageIcon';
import { LineIcon } from '~/foundation/ui/icons/LineIcon';
import { toasts } from '~/foundation/ui/toasts/toasts';
import styles from './PhotoSourceSheet.module.css';
import { attachChosenPhotos, attachPhotos } from './studioDraft';

interface PhotoSourceSheetProps {
  isOpen: boolean;
  onClose: () => void;
  /**
   * The file input for the gallery belongs to the parent. The sheet doesn't close itself after
   * this call.
   */
  onOpenGallery: () => void;
}

/**
 * Gives undefined when there is no path, when the user closes the camera and when something fails,
 * so the caller needs just one check.
 */
async function takePhoto(): Promise<File | undefined> {
  try {
    const { webPath, format } = await nativeBridge().takePhoto();
    if (!webPath) return undefined;
    const photo = await fetchFile(webPath, `camera_${Date.now()}.${format}`);
    // Wraps the photo again to set its type from the camera's format. With the format "jpeg", the
    // name ends in ".jpeg" and the type is "image/jpeg".
    return new File([photo], photo.name, { type: `image/${format}` });
  } catch (failure) {
    console.warn('Camera cancelled or failed', failure);
    // Closing the camera is the user's own choice and gets no error message. A denied permission
    // does get one.
    if (!isClosedByUser(failure)) toasts.errorToast(translate('common:error_upload_files'));
    return undefined;
  }
}

/**
 * On phones, on tablets and in narrow windows, lets the user take a photo with the camera or choose photos that are
 * stored on the device.
 */
export function PhotoSourceSheet({ isOpen, onClose, onOpenGallery }: PhotoSourceSheetProps) {
  const { t } = useLanguage();
  const camera = useRef<HTMLInputElement>(null);

  async function openCamera() {
    // In a browser, the hidden input opens the camera, and attachTaken continues when a photo has
    // been chosen.
    if (!isNativePlatform()) {
      camera.current?.click();
      return;
    }
    const photo = await takePhoto();
    // The sheet stays open, so the user can try again or go to the gallery.
    if (!photo) return;
    attachPhotos([photo]);
    onClose();
  }

  // Takes currentTarget out of the event before the await, because it is only set while the event
  // is being handled.
  async function attachTaken({ currentTarget }: ChangeEvent<HTMLInputElement>) {
    await attachChosenPhotos(currentTarget);
    // Closes whatever the result of attaching was, unlike the composer's gallery input, which
    // checks it first.
    onClose();
  }

  return (
    <BottomSheet isOpen={isOpen} onClose={onClose} title={t('image:choose_photo')}>
      <div className={styles.sources}>
        <button type="button" onClick={openCamera}>
          <CameraIcon />
          {t('common:camera')}
        </button>
        <button type="button" onClick={onOpenGallery}>
          <ImageIcon size="32px" color="var(--brand550)" />
          {t('image:photo')}
        </button>
      </div>
      <input ref={camera} type="file" accept="image/*" capture="environment" hidden onChange={attachTaken} />
    </BottomSheet>
  );
}

const CameraIcon = () => (
  <LineIcon viewBox="0 0 24 24" stroke={1.5} size="32px" color="var(--brand550)">
    <path d="M4 8h3l1.6-2.5h6.8L17 8h3a1 1 0 0 1 1 1v9a1 1 0 0 1-1 1H4a1 1 0 0 1-1-1V9a1 1 0 0 1 1-1Z" />
    <circle cx="12" cy="13" r="3.5" />
  </LineIcon>
);
