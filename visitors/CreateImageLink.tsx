import type { MouseEvent } from 'react';
import { IMAGE_MODE } from '~/foundation/config/queryKeys';
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { useUtmParams, withUtmQuery } from '~/foundation/shell/analytics/utmParams';
import { useLanguage } from '~/foundation/shell/language';
import { ImageIcon } from '~/foundation/ui/icons/ImageIcon';
import styles from './CreateImageLink.module.css';
import { openFreeChatMode } from './freeChatAddress';

/**
 * A link to the tab for free pictures. If another site shows our free chat in a frame, the link opens a new browser
 * tab, because the frame is too small for pictures.
 */
export function CreateImageLink() {
  const { t } = useLanguage();
  const { isIframe, isNewVariant } = useUrlVariant();
  const { utmQuery } = useUtmParams();

  const open = (event: MouseEvent) => {
    if (isIframe || event.ctrlKey || event.metaKey || event.shiftKey) return;
    event.preventDefault();
    openFreeChatMode(IMAGE_MODE);
  };

  return (
    <a
      className={styles.link}
      data-variant={isNewVariant ? 'new' : undefined}
      href={withUtmQuery(`/free-chat?mode=${IMAGE_MODE}${isNewVariant ? '&variant=new' : ''}`, utmQuery)}
      target={isIframe ? '_blank' : undefined}
      rel="noopener"
      data-test-id="create_image_link"
      onClick={open}
    >
      {isNewVariant && <ImageIcon size="20px" color="currentColor" />}
      {isNewVariant ? t('common:create_a_images') : `🖼️ ${t('common:create_a_images')}`}
    </a>
  );
}
