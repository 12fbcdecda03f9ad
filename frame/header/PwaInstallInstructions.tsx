/*
 * Renders an illustrated list of steps for installing the application, with an optional checkbox
 * above it and an optional video below. The platform and the language are worked out once per
 * render, and together they select the step list, the picture names and the video. The component
 * keeps no state of its own: the parent holds the checkbox value and decides whether the checkbox
 * is there at all.
 */
import { Checkbox } from '@mantine/core';
import type { ComponentType } from 'react';
import { appConfig } from '~/foundation/config/appConfig';
import { getAssetPath } from '~/foundation/format/assets';
import type { TextKey } from '~/foundation/format/translate';
import { useLanguage } from '~/foundation/shell/language';
import { useColorMode } from '~/foundation/ui/colors/colorMode';
import { DotsVerticalIcon } from '~/foundation/ui/icons/DotsVerticalIcon';
import { InstallOnPhoneIcon } from '~/foundation/ui/icons/InstallOnPhoneIcon';
import type { IconProps } from '~/foundation/ui/icons/LineIcon';
import { PlusSquareIcon } from '~/foundation/ui/icons/PlusSquareIcon';
import { ShareIcon } from '~/foundation/ui/icons/ShareIcon';
import { Markup } from '~/foundation/ui/Markup';
import { useIsMac } from '~/foundation/ui/screen';
import styles from './PwaInstallInstructions.module.css';

/**
 * The translated `value` is inserted into the translation of `text`. It also serves as the React
 * key, so it must be unique within a list, while `text` may repeat.
 */
interface Step {
  text: TextKey;
  value: TextKey;
  Icon?: ComponentType<IconProps>;
  hint?: TextKey;
}

/**
 * The position of a step selects its picture: the first step shows picture 1, the second picture
 * 2. Adding, removing or moving a step therefore means renumbering the pictures for both languages
 * and both color modes.
 */
const IOS_STEPS: Step[] = [
  { text: 'common:open_menu_share', value: 'common:share', Icon: ShareIcon, hint: 'common:available_bottom_or_top' },
  { text: 'common:press', value: 'common:add_to_home_screen_ios', Icon: PlusSquareIcon },
  { text: 'common:confirm_name_app', value: 'common:add', hint: 'common:rename_app' },
];

/**
 * These four steps need pictures 1 to 4. Two of them share the text 'common:press' and differ in
 * their `value`.
 */
const ANDROID_STEPS: Step[] = [
  {
    text: 'common:open_menu_share',
    value: 'common:additionally',
    Icon: DotsVerticalIcon,
    hint: 'common:available_bottom_or_top',
  },
  { text: 'common:press', value: 'common:install_app', Icon: InstallOnPhoneIcon },
  { text: 'common:confirm_name_app', value: 'common:install', hint: 'common:rename_app' },
  { text: 'common:press', value: 'common:add_home_screen' },
];

/**
 * Picks the video by platform first and language second. The address comes from the configuration,
 * and if it is empty, the component leaves out the whole player. The titles are written out here
 * rather than translated, so another language needs its own branch.
 */
function videoFor(isIphone: boolean, isRussian: boolean): { address: string; title: string } {
  if (isIphone && isRussian) {
    return { address: appConfig.INSTALL_VIDEO_IOS_RU, title: 'Как установить приложение Tavrin на iPhone' };
  }
  if (isIphone)
    return { address: appConfig.INSTALL_VIDEO_IOS_EN, title: 'How to install application Tavrin to iPhone' };
  if (isRussian) {
    return { address: appConfig.INSTALL_VIDEO_ANDROID_RU, title: 'Как установить приложение Tavrin на Android' };
  }
  return { address: appConfig.INSTALL_VIDEO_ANDROID_EN, title: 'How to install application Tavrin on Android' };
}

interface PwaInstallInstructionsProps {
  isShownCheckbox: boolean;
  isChecked: boolean;
  /**
   * Receives no new value, so the parent has to flip `isChecked` itself.
   */
  onCheckboxChange: () => void;
}

/** The steps that add the application to the home screen of an iPhone or an Android phone. */
export function PwaInstallInstructions(props: PwaInstallInstructionsProps) {
  const { t, currentLang } = useLanguage();
  const { colorMode } = useColorMode();
  const isIphone = useIsMac();
  // Languages other than Russian get the English pictures and video, although the step texts still
  // go through `t`.
  const isRussian = currentLang === 'ru';
  const video = videoFor(isIphone, isRussian);
  // Holds the start of the picture path. For an iPhone, Russian and the dark mode, the second step
  // gets 'instructionPWA/ios_pwa_ru' + 2 + '_dark' + '.jpg'.
  const pictures = `instructionPWA/${isIphone ? 'ios' : 'android'}_pwa_${isRussian ? 'ru' : 'en'}`;
  const mode = colorMode === 'light' ? '' : '_dark';

  return (
    <>
      {props.isShownCheckbox && (
        <Checkbox
          className={styles.checkbox}
          size="sm"
          label={t('common:do_not_show_instruction')}
          checked={props.isChecked}
          onChange={props.onCheckboxChange}
        />
      )}
      <ol className={styles.steps}>
        {(isIphone ? IOS_STEPS : ANDROID_STEPS).map(({ text, value, Icon, hint }, index) => (
          <li key={value}>
            <Markup of={text} values={{ value: t(value), color: 'var(--bgDefault)' }} />
            {Icon && (
              <span className={styles.icon}>
                <Icon size="20px" />
              </span>
            )}
            {hint && <p>{t(hint)}</p>}
            <img
              src={getAssetPath(`${pictures}${index + 1}${mode}.jpg`)}
              alt="instruction"
              width={440}
              height={400}
              loading="lazy"
            />
          </li>
        ))}
      </ol>
      {video.address && (
        <iframe
          className={styles.video}
          src={video.address}
          title={video.title}
          width={415}
          height={738}
          allow="accelerometer; autoplay; clipboard-write; encrypted-media; gyroscope; picture-in-picture; web-share"
          referrerPolicy="strict-origin-when-cross-origin"
          allowFullScreen
        />
      )}
    </>
  );
}
