import { storageKeys } from '~/foundation/config/storageKeys';
import { useLocalStorageState } from '~/foundation/config/useLocalStorageState';
import { useLanguage } from '~/foundation/shell/language';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import type { VideoModelId } from '~/models/modelIds';
import styles from './FilmWelcome.module.css';
import { VideoExample } from './VideoExample';

/** Says what to do here, and shows what comes of it until the user has seen enough of that. */
export function FilmWelcome({ model }: { model: string }) {
  const { t } = useLanguage();
  const [isExampleShown, setIsExampleShown] = useLocalStorageState(storageKeys.IS_EXAMPLE_VIDEO_SHOWN, true);
  return (
    <div className={styles.welcome}>
      <p>{t('chat:welcome_message_videos')}</p>
      {isExampleShown === true && (
        <div className={styles.example}>
          <VideoExample key={model} model={model as VideoModelId} />
          <button
            type="button"
            aria-label={t('chat:hide_example_media')}
            title={t('chat:hide_example_media')}
            onClick={() => setIsExampleShown(false)}
          >
            <CloseIcon size="16px" color="currentColor" />
          </button>
        </div>
      )}
      {isExampleShown === false && (
        <button type="button" className={styles.show} onClick={() => setIsExampleShown(true)}>
          {t('chat:example_media')}
        </button>
      )}
    </div>
  );
}
