// Controls of the chat page as a visitor sees them: each one invites to sign up.
import type { ReactNode } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AttachIcon } from '~/foundation/ui/icons/AttachIcon';
import { LineIcon } from '~/foundation/ui/icons/LineIcon';
import styles from './LockedButtons.module.css';
import { tryLockedAction } from './signUpGate';

interface LockedIconProps {
  label: string;
  goal: string;
  testId: string;
  children: ReactNode;
}

const LockedIcon = ({ label, goal, testId, children }: LockedIconProps) => (
  <button
    type="button"
    className={styles.icon}
    aria-label={label}
    title={label}
    aria-haspopup="dialog"
    data-test-id={testId}
    onClick={() => tryLockedAction(goal)}
  >
    {children}
  </button>
);

export function LockedAttachButton() {
  const { t } = useLanguage();
  return (
    <LockedIcon label={t('chat:upload_file')} goal="try_to_upload_file" testId="attach_file">
      <AttachIcon size="22px" color="currentColor" />
    </LockedIcon>
  );
}

export function LockedVoiceButton() {
  const { t } = useLanguage();
  return (
    <LockedIcon label={t('chat:voice')} goal="try_to_change_assistant_voice" testId="chat_realtime_button">
      <LineIcon viewBox="0 0 24 24" stroke={1.75} size="22px" color="currentColor">
        <path d="M4 10.5v3M8 7.5v9M12 4.5v15M16 8.5v7M20 10.5v3" />
      </LineIcon>
    </LockedIcon>
  );
}

export function LockedPromptButton() {
  const { t } = useLanguage();
  return (
    <button
      type="button"
      className={styles.prompt}
      aria-haspopup="dialog"
      data-test-id="promt_modal"
      onClick={() => tryLockedAction('try_to_change_prompt')}
    >
      {t('chat:promt')}
    </button>
  );
}
