import { openChat } from '~/chat/chatAddress';
import { IMAGE_CHAT_ID } from '~/foundation/config/appConstants';
import { safeImageSource } from '~/foundation/format/safeHref';
import { useLanguage } from '~/foundation/shell/language';
import { removePictureToAnimate, usePictureToAnimate } from './filmDraft';
import styles from './PictureToAnimate.module.css';

/** Removes the picture from the film's draft, and opens the studio for pictures. */
function cancel(): void {
  removePictureToAnimate();
  openChat({ chatId: IMAGE_CHAT_ID });
}

/** Shows the picture that the next film begins with. */
export function PictureToAnimate() {
  const { t } = useLanguage();
  const picture = usePictureToAnimate();
  return (
    <div className={styles.picture}>
      <img src={safeImageSource(picture?.url)} alt={t('image:photo')} />
      <p>{t('chat:use_image_to_animate')}</p>
      <button type="button" onClick={cancel}>
        {t('chat:cancel')}
      </button>
    </div>
  );
}
