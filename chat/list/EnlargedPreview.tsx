/*
 * Shows a picture in a modal without header, background, shadow or padding, so that the image
 * stands alone. The caller owns the open state.
 */
import { useLanguage } from '~/foundation/shell/language';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import styles from './EmptyList.module.css';

interface EnlargedPreviewProps {
  isOpen: boolean;
  onClose: () => void;
  /**
   * The address of the image. `ExtensionPreview` has already chosen it by language, and passes the
   * same one that its small picture uses.
   */
  picture: string;
}

/** Shows a large dialog with the picture that introduces our browser extension. */
export default function EnlargedPreview({ isOpen, onClose, picture }: EnlargedPreviewProps) {
  const { t } = useLanguage();
  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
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
  );
}
