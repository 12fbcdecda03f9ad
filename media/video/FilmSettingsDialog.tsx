/*
 * Puts the row for the default model and the section of video settings into one modal. The modal
 * is open for as long as this component is mounted, so the parent closes it by no longer rendering
 * it once `onClose` is called. A newly picked default goes to `applyNewDefault` in the film store.
 */
import { useLanguage } from '~/foundation/shell/language';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { DefaultModelRow } from '~/models/DefaultModelRow';
import { VideoSettingsSection } from '~/settings/VideoSettingsSection';
import styles from './FilmSettingsDialog.module.css';
import { applyNewDefault } from './filmStore';

/** Lets the user change the settings for new films, such as the default model. */
export default function FilmSettingsDialog({ onClose }: { onClose: () => void }) {
  const { t } = useLanguage();
  return (
    <AppModal
      isOpen
      onClose={onClose}
      size="lg"
      isSheet
      title={t('common:video_settings')}
      body={
        <div className={styles.settings}>
          <DefaultModelRow kind="video" onPicked={applyNewDefault} />
          <VideoSettingsSection />
        </div>
      }
    />
  );
}
