import { openDialog, useCanOpenDialog } from '~/foundation/shell/dialogs';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import styles from './AssistantTokens.module.css';

/** What the user's assistants may still say. */
export function AssistantTokens() {
  const { t } = useLanguage();
  const { user } = useUserContext();
  const canBuy = useCanOpenDialog('assistantTokens');
  const count = <span>{(user?.assistantToken ?? 0).toLocaleString('ru-RU')}</span>;

  return (
    <div className={styles.tokens}>
      <b>{t('common:assistant_tokens')}</b>
      {canBuy ? (
        <button type="button" aria-label={t('common:add_tokens')} onClick={() => openDialog('assistantTokens')}>
          {count} +
        </button>
      ) : (
        count
      )}
    </div>
  );
}
