import { appConfig } from '~/foundation/config/appConfig';
import { openDialog } from '~/foundation/shell/dialogs';
import { useLanguage } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { SettingRow, SettingSwitch } from './SettingRow';

const SETTINGS = { image: 'isPhotoAllowedToSendToBot', video: 'isVideoAllowedToSendToBot' } as const;

/**
 * Sets whether finished pictures or films are also sent to the user's Telegram. Users without a linked Telegram account
 * see a button for linking one instead. In the international market, these users see nothing here.
 */
export function SendToTelegramSetting({ kind }: { kind: keyof typeof SETTINGS }) {
  const { t } = useLanguage();
  const hasTelegram = userStore(({ user }) => Boolean(user?.telegramId));
  const title = t('common:is_send_to_bot');
  const content = t(`common:content_type_${kind}`);

  if (hasTelegram) {
    const help = t('common:generated_content_sent_telegram_bot', { contentType: content });
    const id = kind === 'video' ? 'video-bot-toggle' : undefined;
    return <SettingSwitch name={SETTINGS[kind]} id={id} title={title} help={help} />;
  }
  if (appConfig.IS_INTERNATIONAL) return null;
  return (
    <SettingRow title={title} help={t('common:connect_sending_generation_bot', { typeGeneration: content })}>
      <AppButton bg="var(--bgCardNeutral)" color="var(--textColorDefault)" onClick={() => openDialog('telegramLink')}>
        {t('common:link_account')}
      </AppButton>
    </SettingRow>
  );
}
