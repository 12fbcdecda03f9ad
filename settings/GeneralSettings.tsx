/*
 * Lists the chat settings as rows, each of which reads and saves its own value, so
 * `GeneralSettings` holds no state and passes no values down. The on/off settings go through
 * `SettingSwitch`, which needs only the name of the setting and its texts. `CodeBlockStyleSelect`
 * connects a select to `useSetting` and `saveSetting` itself, because its value is one of three
 * words and not a boolean. The order of the elements is the order on the page.
 */
import type { CodeBlockStyle } from '~/foundation/api/types';
import { useLanguage } from '~/foundation/shell/language';
import { DefaultModelRow } from '~/models/DefaultModelRow';
import { PickerSelect } from '~/models/picker/PickerSelect';
import { ContextLengthField } from './ContextLengthField';
import styles from './GeneralSettings.module.css';
import { SettingRow, SettingSwitch } from './SettingRow';
import { saveSetting, useSetting } from './userSettings';

/** Numbers for the help text: the context lengths, in characters, at which a message costs one more request. */
const CONTEXT_STEPS = {
  count: '1',
  value: '6000',
  minValue: '6001',
  maxValue: '12000',
  countTwo: '2',
  minValueTwo: '12001',
  maxValueTwo: '18000',
  countThree: '3',
};

/** The settings for chats, such as the default model and the display of answers. */
export function GeneralSettings() {
  const { t } = useLanguage();
  // A `name` must be a boolean key of `UserSettings`, or the types reject it. `SettingSwitch`
  // shows a setting as on only if it is exactly true, so one without a value appears as off.
  return (
    <>
      <DefaultModelRow kind="chat" />
      <CodeBlockStyleSelect />
      <ContextLengthField />
      <SettingSwitch
        name="isStreamingActive"
        title={t('common:is_streaming_active')}
        help={t('common:select_display_mode')}
        testId="settings_page_is_streaming_active"
      />
      <SettingSwitch
        name="isPotentialQuestionsActive"
        title={t('common:is_active_potential_question')}
        help={t('common:ai_automatically_options_conversation')}
        testId="settings_page_is_active_potential_question"
      />
      <SettingSwitch
        name="isAllowedToShowCategory"
        title={t('common:is_show_chat_category_icon')}
        help={t('common:shows_icons_chat_category')}
        testId="settings_page_is_show_chat_category_icon"
      />
      <SettingSwitch
        name="isShowContextLengthInfo"
        title={t('common:show_context_length_info')}
        help={t('common:context_usage_info', CONTEXT_STEPS)}
        testId="settings_page_show_context_length_info"
      />
      <SettingSwitch
        name="isParsedLinks"
        title={t('common:url_recognition')}
        help={t('common:url_recognition_description', { value: t('common:consider_page_content') })}
        testId="settings_page_is_parsed_links"
      />
    </>
  );
}

function CodeBlockStyleSelect() {
  const { t } = useLanguage();
  // Used twice: as the visible heading of the row and as the label of the select.
  const title = t('common:color_code');
  // Built during rendering, because the labels depend on the current language. The type ties each
  // `value` to `CodeBlockStyle`, so a misspelled style fails to compile.
  const options: { value: CodeBlockStyle; label: string }[] = [
    { value: 'auto', label: t('common:auto') },
    { value: 'dark', label: t('common:dark_theme') },
    { value: 'light', label: t('common:light_theme') },
  ];
  return (
    <SettingRow title={title} help={t('common:determines_formatting_code_blocks')}>
      <div className={styles.select}>
        <PickerSelect
          label={title}
          options={options}
          value={useSetting('codeBlockStyle')}
          // No toast, because the user sees the change.
          onChange={(style) => saveSetting('codeBlockStyle', style)}
        />
      </div>
    </SettingRow>
  );
}
