import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import styles from './Composer.module.css';
import { SendIcon } from './SendIcon';

/** Sends the text of a composer. Only visible if there is something to send. */
export function SendButton({ isBusy, hasContent }: { isBusy: boolean; hasContent: boolean }) {
  const { t } = useLanguage();
  return (
    <IconButton
      size={40}
      type="submit"
      className={styles.send}
      data-test-id="input_submit"
      label={t('common:send')}
      disabled={isBusy}
      inert={!hasContent}
    >
      <SendIcon />
    </IconButton>
  );
}
