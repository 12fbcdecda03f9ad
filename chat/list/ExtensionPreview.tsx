// In place of chats from the browser extension: what it is, and where it comes from.
import { useState } from 'react';
import { appConfig } from '~/foundation/config/appConfig';
import { getAssetPath } from '~/foundation/format/assets';
import { useLanguage } from '~/foundation/shell/language';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import styles from './EmptyList.module.css';

const AppModal = lazyDialog(() =>
  import('~/foundation/ui/controls/AppModal').then((module) => ({ default: module.AppModal })),
);

export function ExtensionPreview() {
  const { t, currentLang } = useLanguage();
  const [isEnlarged, setIsEnlarged] = useState(false);
  const picture = getAssetPath(currentLang === 'ru' ? 'ext_ru.png' : 'ext_en.png');

  return (
    <>
      <p className={styles.text}>
        {t('chat:extension_preview')}{' '}
        <a href={appConfig.EXTENSION_STORE_URL} target="_blank" rel="noopener noreferrer">
          {t('common:download')}
        </a>
      </p>
      <button type="button" className={styles.preview} title={t('chat:expand')} onClick={() => setIsEnlarged(true)}>
        <img src={picture} alt="extension-preview" width={1152} height={704} />
      </button>
      <AppModal
        isOpen={isEnlarged}
        onClose={() => setIsEnlarged(false)}
        size="6xl"
        title={t('chat:extension_browser')}
        hideHeader
        backGround="transparent"
        shadow="none"
        paddingTop={0}
        paddingRight={0}
        paddingBottom={0}
        paddingLeft={0}
        body={<img className={styles.enlarged} src={picture} alt="extension-preview" width={1152} height={704} />}
      />
    </>
  );
}
