// A few free pictures, above examples of what every image model can do.
import { lazy, Suspense, useMemo, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AspectSquareIcon } from '~/foundation/ui/icons/AspectSquareIcon';
import { imageExampleList } from '~/media/mediaExamples';
import { ChatLoader } from '~/messages/ChatLoader';
import { Composer } from '~/messages/Composer';
import { fillComposer } from '~/messages/composerDraft';
import { ModelPickerModal } from '~/models/ModelPickerModal';
import { ModelSwitcherButton } from '~/models/ModelSwitcherButton';
import { getShortChatModelName } from '~/models/modelNames';
import styles from './FreeImages.module.css';
import { chooseMediaModel, useFreeImageModel } from './freeChatAddress';
import { FREE_IMAGE_MODEL, type FreePicture, freePictureStore, makeFreePictures } from './freePictures';
import { LockedAttachButton } from './LockedButtons';
import type { ShownPicture } from './PictureDialog';
import { useSentReport } from './useSentReport';

const PictureDialog = lazy(() => import('./PictureDialog').then((module) => ({ default: module.PictureDialog })));

const DRAFT_KEY = 'free-images';
const MOST_AT_ONCE = 4;
const progressConfig = { time: 6000, step: 5 };

export function FreeImages() {
  const { t } = useLanguage();
  const model = useFreeImageModel();
  const [quantity, setQuantity] = useState(1);
  const [isPickerOpen, setIsPickerOpen] = useState(false);
  const reportSent = useSentReport();

  const composer = useMemo(
    () => ({
      placeholder: t('image:add_description'),
      onSubmit(prompt: string) {
        const onMade = () => reportSent({ type: 'image-generation', model });
        if (!makeFreePictures({ prompt, model, quantity, onMade })) fillComposer(prompt, DRAFT_KEY);
      },
      isBusy: false,
      focusKey: DRAFT_KEY,
      draftKey: DRAFT_KEY,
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
        onPick={([picked]) => picked && chooseMediaModel(picked)}
        hasPrices={false}
        title={t('common:selecting_chat_model')}
      />
    </div>
  );
}

function QuantityStepper({ quantity, onChange }: { quantity: number; onChange: (quantity: number) => void }) {
  const { t } = useLanguage();
  const label = t('common:quantity_generate_image');
  return (
    <fieldset className={styles.quantity} title={label}>
      <legend>{label}</legend>
      <button type="button" aria-label="−1" disabled={quantity === 1} onClick={() => onChange(quantity - 1)}>
        −
      </button>
      <output data-test-id="free_image_quantity">{quantity}</output>
      <button type="button" aria-label="+1" disabled={quantity === MOST_AT_ONCE} onClick={() => onChange(quantity + 1)}>
        +
      </button>
    </fieldset>
  );
}

function Gallery() {
  const { t } = useLanguage();
  const pictures = freePictureStore((state) => state.pictures);
  const [shown, setShown] = useState<ShownPicture | null>(null);
  const examples = imageExampleList().map(({ model, textKey, address }) => ({ model, address, prompt: t(textKey) }));

  return (
    <section className={`${styles.gallery} custom-scrollbar`} aria-label={t('common:create_a_images')}>
      <ul className={styles.pictures}>
        {pictures.map((picture) => (
          <li key={picture.id} data-test-id="free_picture">
            <MadePicture picture={picture} onShow={setShown} />
          </li>
        ))}
        {examples.map((example) => (
          <li key={example.model}>
            <PictureCard picture={example} onShow={setShown} />
          </li>
        ))}
      </ul>
      {shown && (
        <Suspense>
          <PictureDialog picture={shown} onClose={() => setShown(null)} />
        </Suspense>
      )}
    </section>
  );
}

interface ShowsPicture {
  onShow: (picture: ShownPicture) => void;
}

function MadePicture({ picture: { id, address, prompt }, onShow }: { picture: FreePicture } & ShowsPicture) {
  if (address) return <PictureCard picture={{ address, prompt, model: FREE_IMAGE_MODEL }} onShow={onShow} />;
  return <ChatLoader media={{ kind: 'image', id, progressConfig }} />;
}

const PictureCard = ({ picture, onShow }: { picture: ShownPicture } & ShowsPicture) => (
  <button type="button" className={styles.picture} onClick={() => onShow(picture)}>
    <img src={picture.address} alt={picture.prompt} loading="lazy" />
    <span>{getShortChatModelName(picture.model, 'image')}</span>
  </button>
);
