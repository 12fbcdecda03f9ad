import { appConfig } from '~/foundation/config/appConfig';
import { openDialog } from '~/foundation/shell/dialogs';
import { useLanguage } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { RowButton } from '~/foundation/ui/controls/RowButton';
import styles from './SendToTelegramSetting.module.css';
import { SettingSwitch } from './SettingRow';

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
    <section className={styles.row}>
      <div>
        <h3>{title}</h3>
        <p>{t('common:connect_sending_generation_bot', { typeGeneration: content })}</p>
      </div>
      <RowButton
        text={t('common:link_account')}
        label={t('common:telegram_link')}
        onClick={() => openDialog('telegramLink')}
      />
    </section>
  );
}
