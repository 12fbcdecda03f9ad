/*
 * Shows one picture in a dialog beside its prompt, and lets the visitor copy the prompt or go on
 * to sign up. The dialog holds no open state of its own: it is open for as long as the parent
 * renders it, so `onClose` must make the parent stop doing so.
 */
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { toasts } from '~/foundation/ui/toasts';
import { makerOf } from '~/media/entryLook';
import { mediaAddressOf } from '~/media/mediaActions';
import type { GalleryItem } from '~/media/types';
import styles from './PictureDialog.module.css';
import { openSignUpGate } from './signUpGate';

/** One picture in full, with the words that made it. */
export function PictureDialog({ picture, onClose }: { picture: GalleryItem; onClose: () => void }) {
  const { t } = useLanguage();
  // A picture without a prompt gets an empty text, so the paragraph stays empty and copying writes
  // an empty string.
  const { prompt = '' } = picture;

  // The second handler covers only a failed write to the clipboard, for example when the browser
  // denies permission.
  const copyPrompt = () =>
    navigator.clipboard.writeText(prompt).then(
      () => toasts.successToast(t('common:copy_success')),
      () => toasts.errorToast(t('common:error')),
    );

  // Closes the picture before opening the gate, so that the visitor isn't left with both.
  const askForMore = () => {
    onClose();
    openSignUpGate();
  };

  return (
    <AppModal
      isOpen
      onClose={onClose}
      size="4xl"
      isSheet
      title={makerOf(picture)}
      body={
        <div className={styles.picture}>
          <img src={mediaAddressOf(picture)} alt="" />
          <div className={styles.words}>
            <p>{prompt}</p>
            <AppButton variant="outline" onClick={copyPrompt}>
              {t('chat:copy')}
            </AppButton>
            <AppButton onClick={askForMore}>{t('image:use_image')}</AppButton>
          </div>
        </div>
      }
    />
  );
}
