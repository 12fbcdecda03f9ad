// The composer for the next picture. Its draft lives in stores, so that leaving the studio loses no text and no photo.
import { type KeyboardEvent, useRef, useState } from 'react';
import { useAttachments } from '~/attachments/attachments';
import { isMobileDevice } from '~/foundation/config/platformInfo';
import { useIsOverHomeBar } from '~/foundation/shell/appType';
import { useLanguage } from '~/foundation/shell/language';
import { AutoResizeTextarea } from '~/foundation/ui/controls/AutoResizeTextarea';
import { BottomSheet } from '~/foundation/ui/controls/BottomSheet';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { ShareIcon } from '~/foundation/ui/icons/ShareIcon';
import { useAutoFocus, useIsMobile, useIsNarrow } from '~/foundation/ui/screen';
import { isSendKey } from '~/foundation/ui/sendKey';
import { draftStore, writeDraft } from '~/messages/composer/composerDraft';
import { SendIcon } from '~/messages/composer/SendIcon';
import { useCaretAtEnd } from '../../useCaretAtEnd';
import { STUDIO_DRAFT_KEY } from '../studioStore';
import { AttachmentRow } from './AttachmentRow';
import { ComposerControls } from './ComposerControls';
import styles from './GenerationComposer.module.css';
import { GenerationModeList } from './GenerationModeList';
import { GenerationSettingsDialog } from './GenerationSettingsDialog';
import { type GenerationMode, modeConfigOf } from './generationModes';
import { PhotoEditor } from './PhotoEditor';
import { PhotoSourceSheet } from './PhotoSourceSheet';
import { RefusedRequests } from './RefusedRequests';
import { StudioModelButton } from './StudioModelButton';
import { StudioStyles } from './StudioStyles';
import { canSend, sendDraft } from './sendDraft';
import { attachChosenPhotos, draftOptionsStore, setGenerationMode, useDraftPhotos } from './studioDraft';
import { useStudioModels } from './useStudioModels';

type Dialog = 'actions' | 'photoSource' | 'settings' | 'styles';

interface GenerationComposerProps {
  isDragActive: boolean;
  /** Shows the photos of the next request in full size. */
  onShowPhotos: (addresses: readonly string[]) => void;
}

/** Shows the studio's composer, where the user writes what the next pictures show. */
export function GenerationComposer({ isDragActive, onShowPhotos }: GenerationComposerProps) {
  const { t } = useLanguage();
  const { isMobile } = useIsMobile();
  const isNarrow = useIsNarrow();
  const isCompact = isMobile || isNarrow;
  const mode = draftOptionsStore((draft) => draft.mode);
  const { pictures: photos, loadingCount } = useAttachments(STUDIO_DRAFT_KEY);
  const { models } = useStudioModels();
  const text = draftStore(({ texts }) => texts[STUDIO_DRAFT_KEY] ?? '');
  const [dialog, setDialog] = useState<Dialog | null>(null);
  const chooser = useRef<HTMLInputElement>(null);
  const isOverHomeBar = useIsOverHomeBar();
  const closeDialog = () => setDialog(null);

  const addPhoto = () => (isCompact ? setDialog('photoSource') : chooser.current?.click());

  function selectMode(next: GenerationMode) {
    closeDialog();
    if (next === 'style') {
      setDialog('styles');
      return;
    }
    setGenerationMode(next);
    // The user has chosen what to do with photos, for example "animate". On small screens, the dialog for adding a
    // photo opens next.
    if (isCompact) setDialog('photoSource');
  }

  return (
    <form
      className={styles.composer}
      data-over-home-bar={isOverHomeBar || undefined}
      onSubmit={(event) => {
        event.preventDefault();
        // The send button had the focus, and is disabled from now on. So the text field gets the focus, except on
        // phones, where the keyboard would cover the pictures.
        if (!isMobileDevice()) event.currentTarget.querySelector('textarea')?.focus();
        sendDraft();
      }}
    >
      <RefusedRequests />
      {isCompact && <StudioModelButton />}
      <div className={styles.frame}>
        <div className={styles.top}>
          <AttachmentRow onAddPhoto={addPhoto} onShowPhotos={() => onShowPhotos(photos.map(({ url }) => url))} />
          {!isCompact && (
            // The service uses its own model for these two modes.
            <fieldset className={styles.model} disabled={mode === 'try_on' || mode === 'faceswap'}>
              <StudioModelButton />
            </fieldset>
          )}
        </div>
        {!modeConfigOf(mode).hidesText && <PromptField text={text} mode={mode} />}
        <div className={styles.bottom}>
          <ComposerControls
            isCompact={isCompact}
            hasSeveralModels={models.length > 1}
            onSelectMode={selectMode}
            onOpenActions={() => setDialog('actions')}
            onOpenSettings={() => setDialog('settings')}
          />
          <IconButton
            type="submit"
            className={styles.send}
            data-test-id="input_submit"
            label={t('common:send')}
            disabled={loadingCount > 0 || !canSend({ mode, photoCount: photos.length, text })}
          >
            <SendIcon size="24px" />
          </IconButton>
        </div>
        <div className={styles.dropPlace} data-shown={isDragActive || undefined}>
          <ShareIcon size="32px" color="currentColor" />
          {t('chat:drop_to_upload')}
        </div>
      </div>

      <input
        ref={chooser}
        type="file"
        accept="image/*"
        multiple
        hidden
        onChange={async ({ currentTarget }) => {
          if (await attachChosenPhotos(currentTarget)) closeDialog();
        }}
      />
      <BottomSheet isOpen={dialog === 'actions'} onClose={closeDialog} title={t('common:actions')}>
        <div role="menu" className={styles.actions}>
          <GenerationModeList onModeSelect={selectMode} />
        </div>
      </BottomSheet>
      <PhotoSourceSheet
        isOpen={dialog === 'photoSource'}
        onClose={closeDialog}
        onOpenGallery={() => chooser.current?.click()}
      />
      <GenerationSettingsDialog
        isOpen={dialog === 'settings'}
        onClose={closeDialog}
        isCompact={isCompact}
        hasSeveralModels={models.length > 1}
      />
      <PhotoEditor onAddPhoto={() => chooser.current?.click()} />
      <StudioStyles isOpen={dialog === 'styles'} onClose={closeDialog} />
    </form>
  );
}

function PromptField({ text, mode }: { text: string; mode: GenerationMode | null }) {
  const { t } = useLanguage();
  const isEditing = draftOptionsStore((draft) => draft.isEditing);
  const photos = useDraftPhotos();
  /** The photos after the last one was added. Stays the same when the user removes one of several. */
  const [addedPhotos, setAddedPhotos] = useState(photos);
  if (photos !== addedPhotos && (photos.length === 0 || photos.some((photo) => !addedPhotos.includes(photo))))
    setAddedPhotos(photos);
  // The field gets the focus with each new photo or mode, because the user will write about the picture next. It gets
  // no focus while the photo editor covers it.
  const field = useAutoFocus(isEditing ? undefined : STUDIO_DRAFT_KEY, `${mode} ${addedPhotos.at(-1)?.url}`);
  useCaretAtEnd(field);
  const placeholder = t(mode === 'animate' ? 'chat:message_placeholder_animate' : 'chat:message_placeholder_image');

  const onKeyDown = (event: KeyboardEvent) => {
    if (!isSendKey(event)) return;
    event.preventDefault();
    sendDraft();
  };

  return (
    <AutoResizeTextarea
      ref={field}
      className={styles.field}
      maxRows={6}
      data-test-id="studio_prompt"
      data-words
      placeholder={placeholder}
      aria-label={placeholder}
      value={text}
      onChange={(event) => writeDraft(STUDIO_DRAFT_KEY, event.target.value)}
      onKeyDown={onKeyDown}
    />
  );
}
