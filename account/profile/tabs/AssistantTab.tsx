/*
 * Shows the user's balance of assistant tokens, a button that opens the dialog for adding more,
 * and a link to a guide whose address comes from the config. The balance is read from the shared
 * user context; while it is missing, the label stands without a number, whereas 0 is shown.
 */
import { appConfig } from '~/foundation/config/appConfig';
import { openDialog } from '~/foundation/shell/dialogs';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import styles from './AssistantTab.module.css';

/** The tab about the tokens that pay for the answers of Telegram assistants. */
export default function AssistantTab() {
  const { t } = useLanguage();
  const { user } = useUserContext();
  return (
    <div className={styles.tab}>
      <p>
        <span dir="auto">
          <b>{t('common:assistant_tokens')}</b> {user?.assistantToken?.toLocaleString('ru-RU')}
        </span>
        <AppButton size="sm" onClick={() => openDialog('assistantTokens')}>
          {t('common:add')}
        </AppButton>
      </p>
      <a href={appConfig.ASSISTANT_GUIDE_URL} target="_blank" rel="noopener">
        {t('common:assistant_link_instructions')}
      </a>
    </div>
  );
}
