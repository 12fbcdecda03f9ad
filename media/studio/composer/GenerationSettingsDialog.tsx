/*
 * Shows the settings for new pictures: default models, aspect ratio, quantity and sharing. One
 * block of content is built and placed either in a bottom sheet or in a modal. Each choice is
 * passed on as soon as it is clicked, so the button at the end only closes the dialog and there is
 * no step that saves or cancels. A click on a default model closes the dialog and opens a picker
 * beside it, whose state lives in the dialog's component.
 */
import { type ReactNode, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { BottomSheet } from '~/foundation/ui/controls/BottomSheet';
import { useIsMobile } from '~/foundation/ui/screen';
import { DefaultModelButton, DefaultModelPicker } from '~/models/DefaultModelRow';
import { aspectRatioOptions } from '~/settings/aspectRatios';
import { PICTURE_QUANTITIES, setPictureQuantity, usePictureQuantity } from '~/settings/pictureQuantity';
import { SwitchRow } from '~/settings/SettingRow';
import { saveSettingAndToast, useSetting } from '~/settings/userSettings';
import { chooseAspectRatio, useAspectRatioOption } from './aspectRatioChoice';
import styles from './GenerationSettingsDialog.module.css';
import { applyNewDefault, capableModelFilters, FALLBACK_IMAGE_MODEL } from './imageModelSelection';
import { useImageSharing } from './useImageSharing';

interface GenerationSettingsDialogProps {
  isOpen: boolean;
  onClose: () => void;
  /**
   * True on a small screen. There, the dialog also contains aspect ratio and quantity, because the composer has no room
   * for them.
   */
  isCompact: boolean;
  /**
   * Turns off the choice of quantity. It matters only together with isCompact, because the
   * quantity isn't shown otherwise.
   */
  hasSeveralModels: boolean;
}

/** Lets the user change the settings for new pictures, such as the default model. */
export function GenerationSettingsDialog({
  isOpen,
  onClose,
  isCompact,
  hasSeveralModels,
}: GenerationSettingsDialogProps) {
  const { t } = useLanguage();
  const { isMobile } = useIsMobile();
  // Keeps its value after the picker closes, so the picker has a valid kind even while it is
  // hidden.
  const [pickedKind, setPickedKind] = useState<'image' | 'imageEdit'>('image');
  const [isPicking, setIsPicking] = useState(false);
  // The picker distinguishes kinds, the model selection distinguishes purposes. For example,
  // 'imageEdit' becomes 'edit', which selects both the filter for the offered models and the
  // default that a choice replaces.
  const purpose = pickedKind === 'image' ? 'creation' : 'edit';

  // A plain function that returns an element, called once for each kind. Its argument ends up in
  // pickedKind, so that one picker serves both buttons.
  const defaultModel = (kind: typeof pickedKind, title: string) => (
    <DefaultModelButton
      kind={kind}
      title={title}
      fallbackModel={FALLBACK_IMAGE_MODEL}
      onOpen={() => {
        // Closes the settings, so that the picker doesn't lie on top of them. The parent must keep
        // this component mounted while isOpen is false, because the state that opens the picker is
        // held here.
        onClose();
        setPickedKind(kind);
        setIsPicking(true);
      }}
    />
  );

  const settings = (
    <div className={styles.settings}>
      {defaultModel('image', t('common:model_label_is_default_image'))}
      {defaultModel('imageEdit', t('common:model_label_is_default_edit'))}
      {isCompact && <ShapeChoice />}
      {isCompact && <NumberChoice hasSeveralModels={hasSeveralModels} />}
      <Sharing />
      <AppButton size="lg" fullWidth onClick={onClose}>
        {t('common:done')}
      </AppButton>
    </div>
  );

  // Both frames take the same props. The frame depends on isMobile, but the content on isCompact:
  // a narrow window on a computer gets the modal, with aspect ratio and quantity in it.
  const frame = { isOpen, onClose, title: t('common:settings') };
  return (
    <>
      {isMobile ? <BottomSheet {...frame}>{settings}</BottomSheet> : <AppModal {...frame} size="md" body={settings} />}
      {/* Not part of the settings, because a choice leads back to the studio. */}
      <DefaultModelPicker
        kind={pickedKind}
        isOpen={isPicking}
        onClose={() => setIsPicking(false)}
        fallbackModel={FALLBACK_IMAGE_MODEL}
        isOffered={capableModelFilters[purpose]}
        onPicked={(model, saving) => applyNewDefault(purpose, model, saving)}
      />
    </>
  );
}

interface ChoiceProps<Value> {
  title: string;
  options: readonly { value: Value; content: ReactNode }[];
  /**
   * With undefined, no button appears pressed.
   */
  chosen: Value | undefined;
  isDisabled?: boolean;
  hint?: string;
  onChoose: (value: Value) => void;
}

/**
 * Values are limited to strings and numbers because each one is also the React key of its button
 * and is compared with ===. They must therefore be unique within the options.
 */
function Choice<Value extends string | number>({
  title,
  options,
  chosen,
  isDisabled,
  hint,
  onChoose,
}: ChoiceProps<Value>) {
  // The disabled fieldset also disables the buttons inside it, so they need no attribute of their
  // own.
  return (
    <fieldset className={styles.choice} disabled={isDisabled}>
      <legend>{title}</legend>
      <div>
        {options.map(({ value, content }) => (
          <button key={value} type="button" aria-pressed={value === chosen} onClick={() => onChoose(value)}>
            {content}
          </button>
        ))}
      </div>
      {hint && <p>{hint}</p>}
    </fieldset>
  );
}

function ShapeChoice() {
  const { t } = useLanguage();
  const aspect = useAspectRatioOption();
  return (
    <Choice
      title={t('common:image_format')}
      options={aspectRatioOptions.map(({ value, Icon }) => ({
        value,
        content: (
          <>
            <Icon size="18px" color="currentColor" />
            {value}
          </>
        ),
      }))}
      chosen={aspect.value}
      onChoose={chooseAspectRatio}
    />
  );
}

/**
 * With several models, no quantity is marked, the buttons are disabled and a hint gives the
 * reason. The stored quantity isn't changed here: if it is 2, the button for 2 is marked again
 * once a single model is left.
 */
function NumberChoice({ hasSeveralModels }: { hasSeveralModels: boolean }) {
  const { t } = useLanguage();
  const quantity = usePictureQuantity();
  return (
    <Choice
      title={t('common:quantity_image')}
      options={PICTURE_QUANTITIES.map((value) => ({ value, content: value }))}
      chosen={hasSeveralModels ? undefined : quantity}
      isDisabled={hasSeveralModels}
      hint={hasSeveralModels ? t('common:multi_model_quantity_disabled') : undefined}
      onChoose={setPictureQuantity}
    />
  );
}

function Sharing() {
  const { t } = useLanguage();
  const [isShared, share] = useImageSharing();
  const isSentToBot = useSetting('isPhotoAllowedToSendToBot');
  // Without a user or a Telegram ID this is false, and the switch for sending pictures to the bot
  // is left out.
  const hasTelegram = userStore(({ user }) => Boolean(user?.telegramId));

  return (
    <>
      <SwitchRow
        title={t('common:is_agree_share_images')}
        help={t('common:generated_images_used_publicly')}
        isOn={isShared}
        onChange={share}
      />
      {hasTelegram && (
        <SwitchRow
          title={t('common:is_send_to_bot')}
          help={t('common:generated_content_sent_telegram_bot', { contentType: t('common:content_type_image') })}
          isOn={isSentToBot}
          onChange={(isOn) => saveSettingAndToast('isPhotoAllowedToSendToBot', isOn)}
        />
      )}
    </>
  );
}
