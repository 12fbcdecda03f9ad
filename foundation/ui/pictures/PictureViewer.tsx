import { safeImageSource } from '~/foundation/format/safeHref';
import { useLanguage } from '~/foundation/shell/language';
import { Lightbox } from './Lightbox';
import { PictureRow } from './PictureRow';

interface PictureViewerProps {
  isOpen: boolean;
  onClose: () => void;
  /** The pictures' addresses, from any source. Unsafe addresses are left out. */
  pictures: readonly (string | undefined)[];
}

/** Shows pictures over the page, without buttons such as "Download". */
export default function PictureViewer({ isOpen, onClose, pictures }: PictureViewerProps) {
  const { t } = useLanguage();
  const addresses = pictures.map(safeImageSource).filter((address) => address !== undefined);
  return (
    <Lightbox isOpen={isOpen} onClose={onClose} label={t('image:photo')}>
      <PictureRow addresses={addresses} alt={t('image:photo')} />
    </Lightbox>
  );
}
