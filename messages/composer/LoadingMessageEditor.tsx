/*
 * A plain text area that reads and writes the same draft as `MessageEditor`, which therefore
 * continues with what was typed here. The send key is suppressed, since there is no submit handler
 * yet.
 */
import { translate } from '~/foundation/shell/language';
import { isSendKey } from '~/foundation/ui/sendKey';
import styles from './Composer.module.css';
import { readDraft, writeDraft } from './composerDraft';
import { setFieldText } from './composerField';

/** Takes the place of `MessageEditor` while its code is loading, so that the user can already type. */
export const LoadingMessageEditor = ({ draftKey }: { draftKey: string }) => (
  <div className={`${styles.frame} ${styles.inPlace}`}>
    <div className={styles.field}>
      <textarea
        ref={(area) => {
          // React passes null when it detaches the ref. The inline function is new at each render,
          // so this can run repeatedly.
          if (!area) return;
          setFieldText(area, readDraft(draftKey));
          area.focus();
        }}
        rows={1}
        aria-label={translate('chat:message_placeholder')}
        onInput={({ currentTarget }) => writeDraft(draftKey, currentTarget.value)}
        onKeyDown={(event) => isSendKey(event) && event.preventDefault()}
      />
    </div>
  </div>
);
