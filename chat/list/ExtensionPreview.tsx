// Explains the browser extension and links to it, while there are no chats from the extension.
import { useState } from 'react';
import { appConfig } from '~/foundation/config/appConfig';
import { getAssetPath } from '~/foundation/format/assets';
import { useLanguage } from '~/foundation/shell/language';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import styles from './EmptyList.module.css';

const EnlargedPreview = lazyDialog(() => import('./EnlargedPreview'));

/** Shows a picture of the browser extension, and a link to download it. */
export default function ExtensionPreview() {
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
      <EnlargedPreview isOpen={isEnlarged} onClose={() => setIsEnlarged(false)} picture={picture} />
    </>
  );
}
