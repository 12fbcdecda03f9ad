/*
 * Shows the settings for generated pictures, whose values come from three places. The aspect ratio
 * is a user setting, the quantity has its own hook and setter in `pictureQuantity`, and the
 * consent to public sharing is a field of the user that `updateUser` changes. Ratio and quantity
 * are chosen in a `ChoiceBar`, which reports a press even on the button that is already chosen.
 * `PublicSharing` keeps the new choice locally until the request has ended.
 */
import { useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { updateUser, userStore } from '~/foundation/shell/user';
import { Markup } from '~/foundation/ui/Markup';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { type AspectRatio, aspectRatioChoices } from './aspectRatios';
import { ChoiceBar } from './ChoiceBar';
import { PICTURE_QUANTITIES, setPictureQuantity, usePictureQuantity } from './pictureQuantity';
import { SendToTelegramSetting } from './SendToTelegramSetting';
import { SettingRow, SwitchRow } from './SettingRow';
import { saveSettingAndToast, useSetting } from './userSettings';
import styles from './VideoSettingsSection.module.css';

/** The settings for new pictures, such as their aspect ratio and number. */
export function ImageSettings() {
  const { t } = useLanguage();
  const ratio = useSetting('imageAspectRatio');
  const quantity = usePictureQuantity();

  function changeQuantity(chosen: number) {
    // Nothing is awaited here, so the toast follows at once. Pressing the current quantity again
    // also shows it.
    setPictureQuantity(chosen);
    toasts.successToast(t('common:data_updated'));
  }

  return (
    <div className={styles.section}>
      <SettingRow
        title={t('common:image_aspect_ratio')}
        help={
          <Markup of="common:select_aspect_ratio" values={{ model_Midjourney: 'Midjourney', model_Grok: 'Grok xAI' }} />
        }
      >
        <ChoiceBar
          label={t('common:image_aspect_ratio')}
          choices={aspectRatioChoices('image_setting_ratio')}
          chosen={ratio as AspectRatio}
          // Pressing the chosen ratio again lets the model decide.
          onChoose={(pressed) => saveSettingAndToast('imageAspectRatio', pressed === ratio ? 'auto' : pressed)}
        />
        <small>{t('common:default_format')}</small>
      </SettingRow>
      <SettingRow title={t('common:number_results_generation')} help={t('common:setting_valid_generating_images')}>
        <ChoiceBar
          label={t('common:number_results_generation')}
          choices={PICTURE_QUANTITIES.map((value) => ({
            value,
            label: value,
            testId: `quantity_generate_image_${value}`,
          }))}
          chosen={quantity}
          onChoose={changeQuantity}
        />
      </SettingRow>
      <PublicSharing />
      <SendToTelegramSetting kind="image" />
    </div>
  );
}

function PublicSharing() {
  const { t } = useLanguage();
  // A user who isn't loaded counts as not having agreed.
  const saved = userStore(({ user }) => user?.isAgreeShareImages ?? false);
  /** The user's choice while it is being saved, otherwise undefined. */
  const [chosen, setChosen] = useState<boolean>();

  async function change(isAgreeShareImages: boolean) {
    // Not disabled meanwhile, because the switch would lose the keyboard focus.
    if (chosen !== undefined) return;
    // Shows the new position at once. It also blocks further changes, and since `false` is a valid
    // choice, the check above compares with undefined.
    setChosen(isAgreeShareImages);
    // A failure arrives as a returned `Error`, not as an exception, so the lines below run in both
    // cases.
    const answer = await updateUser({ isAgreeShareImages });
    // From here on, the switch shows the value in the user store again, and it accepts the next
    // change.
    setChosen(undefined);
    if (answer instanceof Error) toastFailure(answer, 'common:error');
    else toasts.successToast(t('common:data_updated'));
  }

  return (
    <SwitchRow
      title={t('common:image_on_public_access')}
      help={t('common:generated_images_used_publicly')}
      isOn={chosen ?? saved}
      onChange={change}
      testId="is_agree_share_images"
    />
  );
}
