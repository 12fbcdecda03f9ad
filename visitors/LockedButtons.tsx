// Controls of the chat page as a visitor sees them: each one invites to sign up.
import type { ReactNode } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AttachIcon } from '~/foundation/ui/icons/AttachIcon';
import { RealtimeVoiceButton } from '~/voice/RealtimeVoiceButton';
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
  return <RealtimeVoiceButton onOpen={() => tryLockedAction('try_to_change_assistant_voice')} />;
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
