import { openDialog } from '~/foundation/shell/dialogs';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import styles from './AssistantTokens.module.css';

/** Shows how many tokens the user's assistants have left, and a button to buy more. */
export function AssistantTokens() {
  const { t } = useLanguage();
  const { user } = useUserContext();

  return (
    <div className={styles.tokens}>
      <b>{t('common:assistant_tokens')}</b>
      <span>{(user?.assistantToken ?? 0).toLocaleString('ru-RU')}</span>
      <button type="button" aria-label={t('common:add_tokens')} onClick={() => openDialog('assistantTokens')}>
        {t('common:add')}
      </button>
    </div>
  );
}
