// Shows one picture or film in full size, with its prompt and buttons. The parent component carries out all actions.
import { useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CheckmarkIcon } from '~/foundation/ui/icons/CheckmarkIcon';
import { CopyIcon } from '~/foundation/ui/icons/CopyIcon';
import { Lightbox, type LightboxSteps } from '~/foundation/ui/pictures/Lightbox';
import { useCopy } from '~/foundation/ui/useCopy';
import { useSwipeNavigation } from '~/foundation/ui/useSwipeNavigation';
import { labelOfButton } from '~/messages/message/buttonLabels';
import { approximateAspectRatio, parseAspectRatio } from '../aspectRatio';
import { modelLabelOf } from '../gridEntry';
import { isVideoItem } from '../mediaActions';
import { sourceAddressesOf } from '../sourceAddresses';
import type { GalleryItem } from '../types';
import { type DetailActionProps, DetailActions } from './DetailActions';
import { DetailMedia } from './DetailMedia';
import styles from './MediaDetailDialog.module.css';
import { columnSpanOf, hasUpscaleButtons, midjourneyButtons } from './midjourneyButtons';
import OriginalImagesViewer from './OriginalImagesViewer';

/**
 * `media` and `onClose` are left out and declared anew, because the dialog uses them itself. What
 * remains are the optional callbacks, which go on to `DetailActions` as they are.
 */
interface MediaDetailDialogProps extends Omit<DetailActionProps, 'media' | 'onClose'> {
  isOpen: boolean;
  onClose: () => void;
  media: GalleryItem;
  /** Attaches the picture to the next request. */
  onUseImage?: (item: GalleryItem) => void;
  /**
   * The ways to the neighbouring items. The swipes over the picture and the `Lightbox` share them.
   */
  steps?: LightboxSteps;
}

/** Shows one picture or film in full size, with its prompt and buttons. */
export default function MediaDetailDialog(props: MediaDetailDialogProps) {
  // The empty default lets the swipe handlers read `steps.onNext` and `steps.onPrevious` even if
  // the parent gives no steps.
  const { isOpen, onClose, media, onUseImage, steps = {}, ...actions } = props;
  const { t } = useLanguage();
  const { swipeHandlers } = useSwipeNavigation({ goToNext: steps.onNext, goToPrevious: steps.onPrevious });
  // The ratio is stored with the id of its item, because the dialog can stay mounted while `media`
  // changes.
  const [measured, setMeasured] = useState<{ id: number; ratio: string }>();
  const { id, prompt = '' } = media;
  // After item 7 was measured, a step to item 8 gives undefined here until the picture of item 8
  // reports its own size. Without the comparison, item 8 would show the ratio of item 7.
  const measuredRatio = measured?.id === id ? measured.ratio : undefined;
  // The item's own ratio comes first, and the measured one only stands in when `parseAspectRatio`
  // gets nothing from it.
  const aspectRatio = parseAspectRatio(media.aspectRatio) ? media.aspectRatio : measuredRatio;
  const modelLabel = modelLabelOf(media);

  // With `||`, an empty prompt also falls through to the model's label and then to the general
  // word, so the dialog doesn't get an empty name.
  return (
    <Lightbox isOpen={isOpen} onClose={onClose} label={prompt || modelLabel || t('image:photo')} isSheet steps={steps}>
      <div className={styles.sheet} data-test-id="media_detail">
        <div {...swipeHandlers} className={styles.media}>
          <DetailMedia
            media={media}
            onMeasure={(width, height) => setMeasured({ id, ratio: approximateAspectRatio(width, height) })}
          />
        </div>
        <DetailActions media={media} onClose={onClose} {...actions} />
        <hr className={styles.divider} />
        <SourcePictures media={media} />
        {prompt && <Prompt text={prompt} />}
        <div className={styles.chips}>
          {!isVideoItem(media) && aspectRatio && <span>{aspectRatio}</span>}
          {modelLabel && <span>{modelLabel}</span>}
        </div>
        <NextSteps media={media} onClose={onClose} onUseImage={onUseImage} onPress={actions.onMidjourneyAction} />
      </div>
    </Lightbox>
  );
}

/**
 * Shows small copies of the pictures that the item was made from. A press on one of them opens the
 * viewer with all of them, not just the pressed one.
 */
function SourcePictures({ media }: { media: GalleryItem }) {
  const { t } = useLanguage();
  const [isOpen, setIsOpen] = useState(false);
  const addresses = sourceAddressesOf(media);
  // This return must stay below the hooks, since React needs the same hooks to run in every
  // render.
  if (addresses.length === 0) return null;
  return (
    <div className={styles.sources}>
      <span>{t('image:original')}</span>
      {addresses.map((address, index) => (
        <button key={address} type="button" onClick={() => setIsOpen(true)}>
          <img src={address} alt={`${t('image:original')} ${index + 1}`} />
        </button>
      ))}
      <OriginalImagesViewer isOpen={isOpen} onClose={() => setIsOpen(false)} images={addresses} />
    </div>
  );
}

/**
 * The title changes once the text is copied, while the label, and with it the button's name, stays
 * the same.
 */
function Prompt({ text }: { text: string }) {
  const { t } = useLanguage();
  const { isCopied, copy } = useCopy(() => text);
  return (
    <p className={styles.prompt}>
      {text}{' '}
      <IconButton
        size={24}
        label={t('chat:copy')}
        title={t(isCopied ? 'common:copy_success' : 'chat:copy')}
        onClick={copy}
      >
        {isCopied ? (
          <CheckmarkIcon size="14px" color="var(--success500)" />
        ) : (
          <CopyIcon size="14px" color="currentColor" />
        )}
      </IconButton>
    </p>
  );
}

interface NextStepsProps {
  media: GalleryItem;
  onClose: () => void;
  onUseImage?: (item: GalleryItem) => void;
  /**
   * Receives the dialog's `onMidjourneyAction`. If it is missing, the buttons are still drawn, but
   * disabled.
   */
  onPress?: (button: string, id: number) => void;
}

function NextSteps({ media, onClose, onUseImage, onPress }: NextStepsProps) {
  const { t } = useLanguage();
  // Items of other models get an empty list, even if they carry buttons. They then don't count as
  // a first draft either, so only the button for using the picture can appear.
  const buttons = modelLabelOf(media).startsWith('Midjourney') ? midjourneyButtons(media.buttons) : [];
  // A sheet of four can't be used as it is, so `onUseImage` isn't offered for it. For example,
  // ['V1', '🔄', 'U1'] becomes ['U1', 'V1'], and the "U1" makes it a draft.
  const isFirstDraft = hasUpscaleButtons(buttons);
  // Builds a click handler that acts first and closes second. If the action throws, the dialog
  // stays open.
  const andClose = (act: () => void) => () => {
    act();
    onClose();
  };

  return (
    <div className={styles.next} data-draft={isFirstDraft || undefined}>
      {buttons.map((button) => (
        <button
          key={button}
          type="button"
          // Without `buttonId`, the service can't find the picture.
          disabled={!onPress || !media.buttonId}
          style={{ gridColumn: `span ${columnSpanOf(button)}` }}
          data-once
          onClick={andClose(() => onPress?.(button, media.id))}
        >
          {labelOfButton(button)}
        </button>
      ))}
      {onUseImage && !isFirstDraft && (
        <AppButton className={styles.use} onClick={andClose(() => onUseImage(media))}>
          {t('image:use_image')}
        </AppButton>
      )}
    </div>
  );
}
