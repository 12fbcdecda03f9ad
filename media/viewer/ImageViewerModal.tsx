// Shows in full size the pictures that the user is about to send, with a field for the text that says what to do with
// them. `PictureViewer` is the dialog that only shows pictures.

import { type FormEvent, type ReactNode, useState } from 'react';
import type { AttachmentKind } from '~/attachments/attachmentRules';
import type { ImageEditMode } from '~/foundation/api/fileApi';
import { MAX_IMAGES_PER_EDIT } from '~/foundation/config/appConstants';
import { isMobileDevice } from '~/foundation/config/platformInfo';
import { safeImageSource } from '~/foundation/format/safeHref';
import type { TextKey } from '~/foundation/format/translate';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { AutoResizeTextarea } from '~/foundation/ui/controls/AutoResizeTextarea';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { ArrowDownIcon } from '~/foundation/ui/icons/ArrowDownIcon';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import { RefreshIcon } from '~/foundation/ui/icons/RefreshIcon';
import { Lightbox } from '~/foundation/ui/pictures/Lightbox';
import { PictureRow } from '~/foundation/ui/pictures/PictureRow';
import { useAutoFocus } from '~/foundation/ui/screen';
import { isSendKey } from '~/foundation/ui/sendKey';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { ImageStyleType, type MergeType } from '../imageModelRules';
import { ImageEditOptions } from '../styles/ImageEditOptions';
import { applyStyle } from '../styles/imageStyles';
import { useCaretAtEnd } from '../useCaretAtEnd';
import styles from './ImageViewerModal.module.css';

interface ImageViewerModalProps {
  isOpen: boolean;
  onClose: () => void;
  images: readonly string[];
  /** What the user sends the pictures for. With "image", they are for a new picture, and the user chooses its model. */
  kind: AttachmentKind;
  placeholder: string;
  submitLabel?: string;
  /** Set if the parent component stores the text. Otherwise the text is lost when the viewer closes. */
  text?: string;
  onTextChange?: (text: string) => void;
  /** Returns false if nothing was started. The viewer then stays open with its text. */
  onSubmit: (text: string, version?: string, mode?: ImageEditMode) => boolean | undefined;
  onRemoveImage?: (index: number) => void;
  /** Opens the file chooser, so that the user can add another picture. */
  onLoadFile?: () => void;
  /** Swaps the first two pictures. In a face swap or a try-on, their order decides what happens. */
  onSwapImages?: () => void;
  /** Makes one picture from several. */
  onImageChangeStyles?: (type: MergeType, text?: string) => boolean | undefined;
}

const MERGES: { type: MergeType; label: TextKey; model?: string }[] = [
  { type: ImageStyleType.Merge1_5, label: 'image:edit_gpt_image_1_5' },
  { type: ImageStyleType.Merge1_5High, label: 'image:edit_gpt_image_1_5_high' },
  { type: ImageStyleType.MergeGoogleNanoBanana, label: 'image:edit', model: ' (Google Nano Banana)' },
  { type: ImageStyleType.MergeGoogleNanoBananaPro, label: 'image:edit', model: ' (Google Nano Banana Pro)' },
  { type: ImageStyleType.MergeQwenLora, label: 'image:edit', model: ' (Qwen Lora) 🆕' },
];

/** Lets the user look at the pictures that they are about to send, write a text for them, and send both. */
export default function ImageViewerModal(props: ImageViewerModalProps) {
  const { t } = useLanguage();
  return (
    <Lightbox isOpen={props.isOpen} onClose={props.onClose} label={t('image:photo')}>
      <Editor {...props} />
    </Lightbox>
  );
}

/** Mounted only while the viewer is open, so that a text that the parent component doesn't store is gone afterwards. */
function Editor({ onClose, images, kind, ...props }: ImageViewerModalProps) {
  const { onSubmit, onRemoveImage, onLoadFile, onSwapImages, onImageChangeStyles } = props;
  const { t } = useLanguage();
  const [ownText, setOwnText] = useState('');
  const { text = ownText, onTextChange: setText = setOwnText } = props;
  const [isTextMissing, setIsTextMissing] = useState(false);
  const [isFaceShown, setIsFaceShown] = useState(false);
  const field = useAutoFocus('image-viewer');
  useCaretAtEnd(field);
  const addresses = images.map(safeImageSource).filter((address) => address !== undefined);
  const isPair = addresses.length === 2;
  const hasSeveral = addresses.length > 1;
  const choosesModel = kind === 'image' && !hasSeveral;

  const change = (type: MergeType, words?: string) => () => {
    if (onImageChangeStyles?.(type, words) !== false) onClose();
  };

  function submit(event?: FormEvent) {
    event?.preventDefault();
    if (kind === 'image') return;
    if (onSubmit(text) !== false) onClose();
  }

  function editWith(version: string, mode: ImageEditMode) {
    setIsTextMissing(!text);
    if (!text) {
      toasts.errorToast(t('chat:message_placeholder_image'));
      return;
    }
    if (onSubmit(text, version, mode) !== false) onClose();
  }

  return (
    <div
      className={styles.editor}
      data-is-picture-low={choosesModel || kind === 'video' || undefined}
      data-face-shown={isFaceShown || undefined}
    >
      <PictureRow addresses={addresses}>
        {(index) => (
          <>
            {hasSeveral && onRemoveImage && (
              <IconButton className={styles.remove} label={t('common:delete')} onClick={() => onRemoveImage(index)}>
                <CloseIcon size="16px" color="currentColor" />
              </IconButton>
            )}
            {isPair && index === 0 && <SwapButton isFaceShown={isFaceShown} onSwap={onSwapImages} />}
          </>
        )}
      </PictureRow>
      <form className={styles.form} onSubmit={submit}>
        <AutoResizeTextarea
          ref={field}
          className={styles.text}
          value={text}
          placeholder={props.placeholder}
          aria-label={props.placeholder}
          aria-invalid={isTextMissing || undefined}
          data-autofocus={!isMobileDevice() || undefined}
          onChange={({ currentTarget }) => setText(currentTarget.value)}
          onKeyDown={(event) => {
            if (kind !== 'image' && isSendKey(event)) submit(event);
          }}
        />
        {kind !== 'image' && (
          <AppButton type="submit" data-once>
            {props.submitLabel ?? t('image:send')}
          </AppButton>
        )}
      </form>
      {choosesModel && onLoadFile && (
        <ImageEditOptions
          onClickVersion={editWith}
          onClickStyle={(style) => setText(applyStyle(text, style))}
          onLoadFile={onLoadFile}
        />
      )}
      {hasSeveral && (
        <div className={styles.changes}>
          {onLoadFile && addresses.length < MAX_IMAGES_PER_EDIT && (
            <AppButton variant="default" onClick={onLoadFile}>
              {t('image:add_picture')}
            </AppButton>
          )}
          {isPair && onImageChangeStyles && (
            <div className={styles.pair}>
              <WithHint hint={t('image:faceswap_instruction')} onHintShown={setIsFaceShown}>
                <AppButton data-once onClick={change(ImageStyleType.FaceSwap, text)}>
                  {t('image:faceswap')}
                </AppButton>
              </WithHint>
              <WithHint hint={t('image:fashion_instruction')}>
                <AppButton data-once onClick={change(ImageStyleType.Fashion)}>
                  {t('image:fashion')}
                </AppButton>
              </WithHint>
            </div>
          )}
          {onImageChangeStyles &&
            MERGES.map(({ type, label, model = '' }) => (
              <AppButton key={type} data-once onClick={change(type, text)}>
                {t(label) + model}
              </AppButton>
            ))}
        </div>
      )}
    </div>
  );
}

/**
 * The button between two pictures, which swaps them. While the hint about the face swap is open, an arrow replaces the
 * button and shows into which picture the face goes.
 */
function SwapButton({ isFaceShown, onSwap }: { isFaceShown: boolean; onSwap?: () => void }) {
  if (isFaceShown) {
    return (
      <span className={styles.between} data-points-right>
        <ArrowDownIcon size="20px" color="currentColor" />
      </span>
    );
  }
  if (!onSwap) return null;
  return (
    <button type="button" className={styles.between} aria-label="1 ⇄ 2" onClick={onSwap}>
      <RefreshIcon size="20px" color="currentColor" />
    </button>
  );
}

interface WithHintProps {
  hint: string;
  onHintShown?: (isLooking: boolean) => void;
  children: ReactNode;
}

const WithHint = ({ hint, onHintShown, children }: WithHintProps) => (
  <div className={styles.withHint}>
    {children}
    <TouchTooltip label={hint} position="top">
      <button
        type="button"
        aria-label={hint}
        onPointerEnter={() => onHintShown?.(true)}
        onPointerLeave={() => onHintShown?.(false)}
        onFocus={() => onHintShown?.(true)}
        onBlur={() => onHintShown?.(false)}
      >
        ?
      </button>
    </TouchTooltip>
  </div>
);
