/*
 * Shows the ready-made styles as preview tiles, grouped by category in a modal, and hands the
 * prompt of the clicked tile to the caller. The caller owns `isOpen`, so the gallery closes when
 * the caller reacts to `onClose`. The unstyled photo opens in a second modal with a state of its
 * own, so closing that one leaves the gallery as it is.
 */
import { useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import styles from './ImageStyleGallery.module.css';
import { type ImageStyle, imageStyleCategories, stylePreviewAddressOf, unstyledPhotoAddress } from './imageStyles';

interface ImageStyleGalleryProps {
  isOpen: boolean;
  /**
   * Called when the modal is dismissed and also after a choice, so it doesn't mean that the user
   * has cancelled.
   */
  onClose: () => void;
  /** Called with the prompt of the chosen style. */
  onClickStyle: (prompt: string) => void;
}

/** Lets the user choose a ready-made style for a picture. */
export default function ImageStyleGallery({ isOpen, onClose, onClickStyle }: ImageStyleGalleryProps) {
  const { t } = useLanguage();

  // Passes on the prompt alone, without the style's name. The caller gets the prompt first and the
  // request to close second, so it can still rely on the gallery being open when the prompt
  // arrives.
  function choose({ prompt }: ImageStyle) {
    onClickStyle(prompt);
    onClose();
  }

  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      size="6xl"
      isSheet
      title={t('image:apply_style')}
      body={
        <div className={styles.gallery}>
          <StyleOriginalPreview />
          {imageStyleCategories.map((category) => (
            <section key={category.title}>
              <h3>{t(category.title)}</h3>
              <ul className={styles.tiles}>
                {category.styles.map((style) => (
                  <li key={style.name}>
                    <button type="button" onClick={() => choose(style)}>
                      <img src={stylePreviewAddressOf(style)} alt="" loading="lazy" />
                      <span>{style.name}</span>
                    </button>
                  </li>
                ))}
              </ul>
            </section>
          ))}
        </div>
      }
    />
  );
}

/** Lets the user see the photo to which the previews apply the styles. */
function StyleOriginalPreview() {
  const { t } = useLanguage();
  const [isOpen, setIsOpen] = useState(false);
  // Used by the modal itself and by the photo, which is one large button that closes the view.
  const close = () => setIsOpen(false);
  return (
    <>
      <button type="button" className={styles.originalLink} onClick={() => setIsOpen(true)}>
        {t('image:original')}
      </button>
      <AppModal
        isOpen={isOpen}
        onClose={close}
        size="2xl"
        title={t('image:original')}
        body={
          <button type="button" className={styles.original} aria-label={t('common:close')} onClick={close}>
            <img src={unstyledPhotoAddress()} alt="" />
          </button>
        }
      />
    </>
  );
}
