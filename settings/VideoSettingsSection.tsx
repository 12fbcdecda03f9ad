// The settings for new films. The settings dialog of the film tab shows them, too.
import type { VideoGenerationSettings } from '~/foundation/api/types';
import { useLanguage } from '~/foundation/shell/language';
import { Markup } from '~/foundation/ui/Markup';
import { aspectRatioChoices } from './aspectRatios';
import { ChoiceBar } from './ChoiceBar';
import { CameraDownBackIcon, CameraForwardUpIcon, CameraLeftTurnIcon, CameraRightTurnIcon } from './cameraIcons';
import { SendToTelegramSetting } from './SendToTelegramSetting';
import { SettingRow } from './SettingRow';
import { saveSettingAndToast, useSetting } from './userSettings';
import styles from './VideoSettingsSection.module.css';

/**
 * Each control in this section saves its own setting as soon as the user chooses, so there is no
 * shared draft and no button to confirm. While no ratio is saved, 16:9 is shown as chosen, but
 * that fallback isn't written to the settings. The `useSetting` call among the props is a hook, so
 * it must not move into a condition or a callback.
 */
export function VideoSettingsSection() {
  const { t } = useLanguage();
  return (
    <div className={styles.section}>
      <SettingRow
        title={t('common:aspect_ratio_settings')}
        help={<Markup of="common:determines_output_video_format" />}
      >
        <ChoiceBar
          label={t('common:aspect_ratio_settings')}
          choices={aspectRatioChoices('video_setting_ratio')}
          chosen={useSetting('videoAspectRatio') ?? '16:9'}
          onChoose={(ratio) => saveSettingAndToast('videoAspectRatio', ratio)}
        />
        <small>{t('common:default_format')}</small>
      </SettingRow>
      <Durations />
      <Camera />
      <SendToTelegramSetting kind="video" />
    </div>
  );
}

/**
 * Two independent settings: choosing 10 in the first bar saves `videoDuration` as the string '10'
 * and leaves `soraVideoDuration` alone. Both bars build their test ids with the same prefix, so a
 * number offered in both would give two buttons the same id. Now 5 and 10 stand against 4, 8 and
 * 12.
 */
function Durations() {
  const { t } = useLanguage();
  // There are two texts, because in some languages, such as Russian, the word for "seconds" has one form after 4 and
  // another form after 5, 8, 10 and 12.
  const choiceOf = <Seconds extends string>(value: Seconds) => ({
    value,
    label: t(value === '4' ? 'common:duration_seconds' : 'common:duration_second', { value }),
    testId: `video_modal_settings_duration_${value}`,
  });
  return (
    <SettingRow title={t('common:video_duration')} help={t('common:sets_duration_generated_video')}>
      <div className={styles.bars}>
        <ChoiceBar
          label="Kling, Seedance"
          isLabelShown
          choices={[choiceOf('5'), choiceOf('10')]}
          chosen={useSetting('videoDuration')}
          onChoose={(seconds) => saveSettingAndToast('videoDuration', seconds)}
        />
        <ChoiceBar
          label="Sora"
          isLabelShown
          choices={[choiceOf('4'), choiceOf('8'), choiceOf('12')]}
          chosen={useSetting('soraVideoDuration')}
          onChoose={(seconds) => saveSettingAndToast('soraVideoDuration', seconds)}
        />
      </div>
    </SettingRow>
  );
}

/**
 * Null is taken out here because it stands for the automatic camera, which has no entry in the
 * table below. The bar adds it again as its first choice.
 */
type CameraMove = NonNullable<VideoGenerationSettings['videoCameraControl']>;

/**
 * Each entry holds the value that is saved, its icon and a text key. That key serves twice: as the
 * spoken name of a button that shows only an icon, and as the description under the bar while the
 * move is chosen. The buttons keep this order, after the automatic one.
 */
const CAMERA_MOVES = [
  ['down_back', CameraDownBackIcon, 'common:camera_movement_down'],
  ['forward_up', CameraForwardUpIcon, 'common:camera_movement_up'],
  ['left_turn_forward', CameraLeftTurnIcon, 'common:camera_rotation_left'],
  ['right_turn_forward', CameraRightTurnIcon, 'common:camera_rotation_right'],
] as const;

function Camera() {
  const { t } = useLanguage();
  const move = useSetting('videoCameraControl');
  const isFixed = useSetting('seedanceCameraFixed');
  // For 'left_turn_forward' this finds 'common:camera_rotation_left'. Null matches no entry, so
  // the text for the automatic camera is used.
  const description = CAMERA_MOVES.find(([value]) => value === move)?.[2] ?? 'common:camera_movement_automatically';

  // The two bars differ when a chosen button is pressed again. In the first, 'down_back' pressed
  // twice saves 'down_back' and then null, and the automatic button gives null either way. The
  // second has no such reset: it saves the true or false of the pressed button.
  return (
    <SettingRow title={t('common:camera_control')} help={t('common:determines_camera_behavior')}>
      <div className={styles.bars}>
        <div>
          <ChoiceBar<CameraMove | null>
            label="Kling"
            isLabelShown
            choices={[
              { value: null, label: t('common:auto'), testId: 'video_modal_settings_camera_control_auto' },
              ...CAMERA_MOVES.map(([value, Icon, spoken]) => ({
                value,
                label: <Icon size={24} color="currentColor" />,
                spokenLabel: t(spoken),
                testId: `video_modal_settings_camera_control_${value}`,
              })),
            ]}
            chosen={move}
            // Pressing the chosen move again returns to the automatic camera.
            onChoose={(pressed) => saveSettingAndToast('videoCameraControl', pressed === move ? null : pressed)}
          />
          <small>{t(description)}</small>
        </div>
        <ChoiceBar
          label="Seedance"
          isLabelShown
          choices={[
            { value: true, label: t('common:fixed'), testId: 'video_modal_settings_seedance_camera_fixed' },
            { value: false, label: t('common:mobile'), testId: 'video_modal_settings_seedance_camera_mobile' },
          ]}
          chosen={isFixed}
          onChoose={(fixed) => saveSettingAndToast('seedanceCameraFixed', fixed)}
        />
      </div>
    </SettingRow>
  );
}
