// Controls of the chat page that visitors see, but can't use. Each one invites them to sign up.
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { AttachIcon } from '~/foundation/ui/icons/AttachIcon';
import { PromptButton } from '~/prompts/PromptButton';
import { RealtimeVoiceButton } from '~/voice/RealtimeVoiceButton';
import styles from './LockedButtons.module.css';
import { refuseLockedAction } from './signUpGate';

/** Looks like the button that attaches files, but invites the visitor to sign up. */
export function LockedAttachButton() {
  const { t } = useLanguage();
  return (
    <IconButton
      className={styles.icon}
      label={t('chat:upload_file')}
      aria-haspopup="dialog"
      data-test-id="attach_file"
      onClick={() => refuseLockedAction('try_to_upload_file')}
    >
      <AttachIcon size="22px" color="currentColor" />
    </IconButton>
  );
}

/** Looks like the button that starts a realtime call, but invites the visitor to sign up. */
export function LockedVoiceButton() {
  return <RealtimeVoiceButton onOpen={() => refuseLockedAction('try_to_change_assistant_voice')} />;
}

/** Looks like the button that opens the saved prompts, but invites the visitor to sign up. */
export function LockedPromptButton() {
  const { t } = useLanguage();
  return <PromptButton label={t('chat:promt')} onClick={() => refuseLockedAction('try_to_change_prompt')} />;
}
