import { FileChooser } from '~/attachments/FileChooser';
import { storageKeys } from '~/foundation/config/storageKeys';
import { useLocalStorageState } from '~/foundation/config/useLocalStorageState';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import type { VideoModelId } from '~/models/modelIds';
import styles from './FilmWelcome.module.css';
import { FILM_DRAFT_KEY } from './filmStore';
import { VideoExample } from './VideoExample';

interface FilmWelcomeProps {
  /** Whether to show a button that adds a picture to the next film. */
  canAddPicture: boolean;
  /** The user sees an example film of this model, and can hide it. Set only while the video tab has no films. */
  exampleModel?: string;
}

/** Tells the user what they can do in the video tab. */
export function FilmWelcome({ canAddPicture, exampleModel }: FilmWelcomeProps) {
  const { t } = useLanguage();
  return (
    <div className={styles.welcome}>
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
      {exampleModel && <Example model={exampleModel} />}
    </div>
  );
}

function Example({ model }: { model: string }) {
  const { t } = useLanguage();
  const [isShown, setIsShown] = useLocalStorageState(storageKeys.IS_EXAMPLE_VIDEO_SHOWN, true);
  if (isShown === undefined) return null;
  if (!isShown) {
    return (
      <button type="button" className={styles.button} onClick={() => setIsShown(true)}>
        {t('chat:example_media')}
      </button>
    );
  }
  return (
    <div className={styles.example}>
      <VideoExample key={model} model={model as VideoModelId} />
      <IconButton size={32} label={t('chat:hide_example_media')} onClick={() => setIsShown(false)}>
        <CloseIcon size="16px" color="currentColor" />
      </IconButton>
    </div>
  );
}
