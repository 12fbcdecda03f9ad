// The composer for free pictures. It looks like the studio's composer, without the controls that need an account.
import { type KeyboardEvent, type SubmitEvent, useState } from 'react';
import { isMobileDevice } from '~/foundation/config/platformInfo';
import { useIsOverHomeBar } from '~/foundation/shell/appType';
import { useLanguage } from '~/foundation/shell/language';
import { AutoResizeTextarea } from '~/foundation/ui/controls/AutoResizeTextarea';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { AspectSquareIcon } from '~/foundation/ui/icons/AspectSquareIcon';
import { ImageIcon } from '~/foundation/ui/icons/ImageIcon';
import { useAutoFocus, useIsMobile, useIsNarrow } from '~/foundation/ui/screen';
import { isSendKey } from '~/foundation/ui/sendKey';
import { QuantityStepper } from '~/media/QuantityStepper';
import attachmentStyles from '~/media/studio/composer/AttachmentRow.module.css';
import controlStyles from '~/media/studio/composer/ComposerControls.module.css';
import styles from '~/media/studio/composer/GenerationComposer.module.css';
import { useCaretAtEnd } from '~/media/useCaretAtEnd';
import { draftStore, hasWords, prependToDraft, readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { SendIcon } from '~/messages/composer/SendIcon';
import { ModelSwitcherButton } from '~/models/ModelSwitcherButton';
import { getShortChatModelName } from '~/models/modelNames';
import { ModelPickerModal } from '~/models/picker/ModelPickerModal';
import { useListedModelTitle } from '~/models/useListedModelTitle';
import { pickFreeModel, useFreeImageModel } from './freeChatAddress';
import { freePictureStore, makeFreePictures } from './freePictures';
import { openSignUpGate, refuseLockedAction } from './signUpGate';
import { useReportSentMessage } from './useReportSentMessage';
import { FREE_IMAGES_DRAFT } from './visitorDrafts';

/** Lets a visitor describe a picture, and choose its model and how many pictures to make. */
export function FreeImageComposer() {
  const { t } = useLanguage();
  const { isMobile } = useIsMobile();
  // Decides where the model button goes: above the frame if there is little room, otherwise inside
  // it at the top.
  const isCompact = useIsNarrow() || isMobile;
  const model = useFreeImageModel();
  const quantity = freePictureStore((state) => state.quantity);
  // The text lives in the shared draft store and not in this component, so other code can change
  // it, as `prependToDraft` does after a failure. Without a draft, the field is empty.
  const text = draftStore(({ texts }) => texts[FREE_IMAGES_DRAFT] ?? '');
  const field = useAutoFocus(FREE_IMAGES_DRAFT);
  useCaretAtEnd(field);
  const isOverHomeBar = useIsOverHomeBar();
  const reportSent = useReportSentMessage();
  const placeholder = t('chat:message_placeholder_image');

  // Both the send button and the send key end here. The draft is cleared only if the request is
  // accepted; a refusal opens the invitation to sign up and leaves the text in the field.
  function send() {
    const prompt = readDraft(FREE_IMAGES_DRAFT);
    // The button is disabled for a text without words, but the send key isn't, so the check is
    // needed here too.
    if (!hasWords(prompt)) return;
    // The send button had the focus, and may be disabled from now on. So the text field gets the focus, except on
    // phones, where the keyboard would cover the pictures.
    if (!isMobileDevice()) field.current?.focus();
    // The return value only says whether the request was accepted. How it ends is reported later
    // through one of the two callbacks, which still use the prompt and model of this call even if
    // the visitor has since chosen others.
    const isAccepted = makeFreePictures({
      prompt,
      model,
      quantity,
      onMade: () => reportSent({ type: 'image-generation', model }),
      // The visitor may have typed something new in the meantime, so the failed prompt is put
      // before it. If "A cat" fails while "A dog" is in the field, both remain, with the cat
      // first.
      onFailed: () => prependToDraft(prompt, FREE_IMAGES_DRAFT),
    });
    if (isAccepted) writeDraft(FREE_IMAGES_DRAFT, '');
    else openSignUpGate();
  }

  const onSubmit = (event: SubmitEvent) => {
    // Without this, the browser would submit the form itself and load the page again.
    event.preventDefault();
    send();
  };

  const onKeyDown = (event: KeyboardEvent) => {
    if (!isSendKey(event)) return;
    // Also runs for the repeats of a held key, which would otherwise add line breaks to the field.
    event.preventDefault();
    // A refused text stays in the field, so a held key would be refused again and again.
    if (!event.repeat) send();
  };

  // The controls for an account are shown but don't work here: the picture button leads to
  // `refuseLockedAction`, and the disabled `fieldset` fixes the aspect ratio at 1:1.
  return (
    <form className={styles.composer} data-over-home-bar={isOverHomeBar || undefined} onSubmit={onSubmit}>
      {isCompact && <FreeImageModelButton />}
      <div className={styles.frame}>
        <div className={styles.top}>
          <div className={attachmentStyles.row}>
            <IconButton
              className={attachmentStyles.add}
              data-small
              label={t('image:add_picture')}
              aria-haspopup="dialog"
              onClick={() => refuseLockedAction('try_to_upload_file')}
            >
              <ImageIcon size="22px" color="currentColor" />
            </IconButton>
          </div>
          {!isCompact && (
            <div className={styles.model}>
              <FreeImageModelButton />
            </div>
          )}
        </div>
        <AutoResizeTextarea
          ref={field}
          className={styles.field}
          value={text}
          rows={1}
          maxRows={6}
          data-test-id="chat_input"
          data-words
          placeholder={placeholder}
          aria-label={placeholder}
          onChange={(event) => writeDraft(FREE_IMAGES_DRAFT, event.target.value)}
          onKeyDown={onKeyDown}
        />
        <div className={styles.bottom}>
          <div className={controlStyles.controls}>
            <fieldset className={controlStyles.aspect} disabled>
              <button type="button" className={controlStyles.control} aria-label={`${t('common:aspect_ratio')}: 1:1`}>
                <AspectSquareIcon size="20px" color="currentColor" />
                1:1
              </button>
            </fieldset>
            <QuantityStepper
              quantity={quantity}
              onChange={(chosen) => freePictureStore.setState({ quantity: chosen })}
            />
          </div>
          <IconButton
            type="submit"
            className={styles.send}
            data-test-id="input_submit"
            label={t('common:send')}
            disabled={!hasWords(text)}
          >
            <SendIcon size="24px" />
          </IconButton>
        </div>
      </div>
    </form>
  );
}

/** Shows the model that the visitor has selected. A click lets them choose another one. */
function FreeImageModelButton() {
  const { t } = useLanguage();
  // The composer reads the model through the same hook, so a choice made in this picker also
  // applies to the next pictures, with no props between the two.
  const model = useFreeImageModel();
  const title = useListedModelTitle(model, 'image');
  const [isPickerOpen, setIsPickerOpen] = useState(false);
  // The name falls back to the short model name while the list gives no title. The picker hands
  // over a list, of which only the first entry counts; an empty list changes nothing.
  return (
    <>
      <ModelSwitcherButton
        models={model}
        name={title || getShortChatModelName(model, 'image')}
        onOpen={() => setIsPickerOpen(true)}
      />
      <ModelPickerModal
        isOpen={isPickerOpen}
        onClose={() => setIsPickerOpen(false)}
        kind="image"
        selected={[model]}
        onPick={([picked]) => picked && pickFreeModel(picked)}
        hasPrices={false}
        title={t('common:selecting_chat_model')}
      />
    </>
  );
}
