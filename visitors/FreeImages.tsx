// The tab in which a visitor can make a few free pictures. Below them it shows example pictures of image models.
import { useMemo, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AspectSquareIcon } from '~/foundation/ui/icons/AspectSquareIcon';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import { MediaMasonryGrid } from '~/media/grid/MediaMasonryGrid';
import { isProcessing } from '~/media/gridEntry';
import { downloadMedia, shareMedia } from '~/media/mediaActions';
import { createSamplePictures } from '~/media/mediaExamples';
import { QuantityStepper } from '~/media/QuantityStepper';
import type { GalleryItem, GridEntry } from '~/media/types';
import { useShownItem } from '~/media/useShownItem';
import { Composer } from '~/messages/composer/Composer';
import { prependToDraft } from '~/messages/composer/composerDraft';
import { ModelSwitcherButton } from '~/models/ModelSwitcherButton';
import { getShortChatModelName } from '~/models/modelNames';
import { ModelPickerModal } from '~/models/picker/ModelPickerModal';
import styles from './FreeImages.module.css';
import { setModelInAddress, useFreeImageModel } from './freeChatAddress';
import { FREE_IMAGE_MODEL, type FreePicture, freePictureStore, makeFreePictures } from './freePictures';
import { LockedAttachButton } from './LockedButtons';
import { openSignUpGate } from './signUpGate';
import { useReportSentMessage } from './useReportSentMessage';
import { FREE_IMAGES_DRAFT } from './visitorDrafts';

const MediaDetailDialog = lazyDialog(() => import('~/media/viewer/MediaDetailDialog'));

const progressConfig = { time: 6000, step: 5 };

/** Lets a visitor make a few free pictures, and shows example pictures below them. */
export default function FreeImages() {
  const { t } = useLanguage();
  const model = useFreeImageModel();
  const [quantity, setQuantity] = useState(1);
  const [isPickerOpen, setIsPickerOpen] = useState(false);
  const reportSent = useReportSentMessage();

  const composer = useMemo(
    () => ({
      placeholder: t('chat:message_placeholder_image'),
      onSubmit(prompt: string) {
        const onMade = () => reportSent({ type: 'image-generation', model });
        const onFailed = () => prependToDraft(prompt, FREE_IMAGES_DRAFT);
        if (makeFreePictures({ prompt, model, quantity, onMade, onFailed })) return;
        // The text returns to the composer first, because `openSignUpGate` may open a new browser tab. That tab gets a
        // copy of the session storage, which contains the composer's text.
        onFailed();
        openSignUpGate();
      },
      isBusy: false,
      focusKey: FREE_IMAGES_DRAFT,
      draftKey: FREE_IMAGES_DRAFT,
      tools: <LockedAttachButton />,
    }),
    [t, model, quantity, reportSent],
  );

  return (
    <div className={styles.screen}>
      <Gallery />
      <div className={styles.composer}>
        <div className={styles.settings}>
          <ModelSwitcherButton
            models={model}
            name={getShortChatModelName(model, 'image')}
            onOpen={() => setIsPickerOpen(true)}
          />
          <button type="button" className={styles.ratio} disabled aria-label={`${t('common:aspect_ratio')}: 1:1`}>
            <AspectSquareIcon size="20px" color="currentColor" /> 1:1
          </button>
          <QuantityStepper quantity={quantity} onChange={setQuantity} />
        </div>
        <Composer {...composer} />
      </div>
      <ModelPickerModal
        isOpen={isPickerOpen}
        onClose={() => setIsPickerOpen(false)}
        kind="image"
        selected={[model]}
        onPick={([picked]) => picked && setModelInAddress(picked)}
        hasPrices={false}
        title={t('common:selecting_chat_model')}
      />
    </div>
  );
}

function toGridEntry({ id, address, prompt }: FreePicture): GridEntry {
  const modelLabel = getShortChatModelName(FREE_IMAGE_MODEL, 'image');
  if (!address) return { id: `free-picture-${id}`, isProcessing: true, modelName: modelLabel, progressConfig };
  return { id, mediaType: 'image', imageUrl: address, prompt, imageGenerationType: modelLabel };
}

function Gallery() {
  const { t } = useLanguage();
  const pictures = freePictureStore((state) => state.pictures);
  // Examples get negative ids, so that they differ from the ids of the visitor's own pictures.
  const examples = useMemo(() => createSamplePictures().map((sample) => ({ ...sample, id: -sample.id })), []);
  const items = useMemo(() => [...pictures.map(toGridEntry), ...examples], [pictures, examples]);
  const finished = items.filter((entry): entry is GalleryItem => !isProcessing(entry));
  const { shownItem, show, close, steps } = useShownItem(finished);

  return (
    <section className={styles.gallery} aria-label={t('common:create_a_images')}>
      <MediaMasonryGrid items={items} onImageClick={show} onDownload={downloadMedia} onCopyLink={shareMedia} />
      {shownItem && (
        <MediaDetailDialog
          isOpen
          onClose={close}
          media={shownItem}
          steps={steps}
          onDownload={downloadMedia}
          onCopyLink={shareMedia}
          onDelete={() => {
            openSignUpGate();
            close();
          }}
          onUseImage={openSignUpGate}
        />
      )}
    </section>
  );
}
