// What the user can do with one picture: apply a style, add another picture, or edit it with one of the models.
import { useState } from 'react';
import type { ImageEditMode } from '~/foundation/api/fileApi';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import styles from './ImageEditOptions.module.css';
import ImageStyleGallery from './ImageStyleGallery';

interface EditModelOption {
  name: string;
  isNew?: boolean;
  modelVersion: string;
  parseMode: ImageEditMode;
}

const options: EditModelOption[] = [
  { name: 'GPT Image 1.5', modelVersion: 'gpt-image-1.5', parseMode: 'edit_gpt_1_5' },
  { name: 'GPT Image 1.5 High', modelVersion: 'gpt-image-1.5', parseMode: 'edit_gpt_1_5_high' },
  { name: 'Google Nano Banana', modelVersion: 'google-nano-banana', parseMode: 'edit_google_nano_banana' },
  { name: 'Google Nano Banana Pro', modelVersion: 'google-nano-banana-pro', parseMode: 'edit_google_nano_banana_pro' },
  { name: 'Flux Kontext Max', modelVersion: 'kontext-max', parseMode: 'edit_flux_kontext_max' },
  { name: 'Qwen Lora', isNew: true, modelVersion: '2511/lora', parseMode: 'edit_qwen_lora' },
];

interface ImageEditOptionsProps {
  onClickVersion: (version: string, mode: ImageEditMode) => void;
  /** Called with the prompt of the chosen style. */
  onClickStyle: (prompt: string) => void;
  /** Asks the user for one more picture. */
  onLoadFile: () => void;
}

/** Shows buttons for one picture: apply a style, add another picture, or edit it with a certain model. */
export function ImageEditOptions({ onClickVersion, onClickStyle, onLoadFile }: ImageEditOptionsProps) {
  const { t } = useLanguage();
  const [isGalleryOpen, setIsGalleryOpen] = useState(false);
  return (
    <div className={styles.options}>
      <AppButton variant="default" onClick={() => setIsGalleryOpen(true)}>
        {t('image:apply_style')}
      </AppButton>
      {/* These three buttons only ask for a second picture, because their tasks need one. */}
      {(['image:add_picture', 'image:faceswap', 'image:fashion'] as const).map((label) => (
        <AppButton key={label} variant="default" onClick={onLoadFile}>
          {t(label)}
        </AppButton>
      ))}
      {options.map(({ name, isNew, modelVersion, parseMode }) => (
        <AppButton
          key={parseMode}
          data-once
          className={styles.model}
          onClick={() => onClickVersion(modelVersion, parseMode)}
        >
          {`${t('image:edit')} (${name})${isNew ? ' 🆕' : ''}`}
        </AppButton>
      ))}
      <ImageStyleGallery isOpen={isGalleryOpen} onClose={() => setIsGalleryOpen(false)} onClickStyle={onClickStyle} />
    </div>
  );
}
