// What the video tab shows before and after the films: an example, a welcome, and a picture that waits to be animated.
import { FileChooser } from '~/attachments/FileChooser';
import { openChat } from '~/chat/chatAddress';
import { IMAGE_CHAT_ID } from '~/foundation/config/appConstants';
import { useLanguage } from '~/foundation/shell/language';
import { TooltipIconButton } from '~/foundation/ui/controls/TooltipIconButton';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import { MediaMessageGrid } from '~/messages/message/MediaMessageGrid';
import styles from './FilmWelcome.module.css';
import { removePictureToAnimate } from './filmDraft';
import { FILM_DRAFT_KEY } from './filmStore';
import { VideoExample } from './VideoExample';

/** Tells the user what they can do in the video tab. With `canAddPicture`, a button adds a picture to the next film. */
export function FilmWelcome({ canAddPicture }: { canAddPicture: boolean }) {
  const { t } = useLanguage();
  return (
    <div className={styles.line}>
      <p>{t('chat:welcome_message_videos')}</p>
      {canAddPicture && (
        <FileChooser
          draftKey={FILM_DRAFT_KEY}
          kind="video"
          label={t('chat:add_image')}
          className={styles.button}
          testId="add_image"
        >
          {t('chat:add_image')}
        </FileChooser>
      )}
    </div>
  );
}

/** Removes the picture from the film's draft, and opens the studio for pictures. */
function cancelAnimation(): void {
  removePictureToAnimate();
  openChat({ chatId: IMAGE_CHAT_ID });
}

/** Shows the picture that the next film begins with. */
export function PictureToAnimate({ address }: { address: string }) {
  const { t } = useLanguage();
  return (
    <>
      <MediaMessageGrid
        message={{ id: 'animate_photo_to_video', text: '', isAssistant: true, label: '', imageUrl: address }}
        actions={{}}
      />
      <div className={styles.line}>
        <p>{t('chat:use_image_to_animate')}</p>
        <button type="button" className={styles.button} onClick={cancelAnimation}>
          {t('chat:cancel')}
        </button>
      </div>
    </>
  );
}

/** Shows an example film of the model, and a button that hides it. */
export function HideableExample({ model, onHide }: { model: string; onHide: () => void }) {
  const { t } = useLanguage();
  return (
    <VideoExample key={model} model={model}>
      <div className={styles.hide}>
        <TooltipIconButton size={32} label={t('chat:hide_example_media')} onClick={onHide}>
          <CloseIcon size="16px" color="currentColor" />
        </TooltipIconButton>
      </div>
    </VideoExample>
  );
}
