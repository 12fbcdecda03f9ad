import { getAssetPath } from '~/foundation/format/assets';
import { formatDateDmy, formatRelativeDate } from '~/foundation/format/dates';
import { useLanguage } from '~/foundation/shell/language';
import { UserAvatar } from '~/frame/header/UserAvatar';
import type { ChatMessage } from '../types';
import styles from './MessageHeader.module.css';
import type { MessageLook } from './messageLook';

interface AssistantHeaderProps {
  label: string;
  modelName?: string;
  createdAt?: string;
}

export function AssistantHeader({ label, modelName, createdAt }: AssistantHeaderProps) {
  const { t, locale } = useLanguage();
  return (
    <header className={styles.header}>
      <img src={getAssetPath('logo.svg')} alt="" width={27} height={27} />
      <b>{label}</b>
      {modelName && <span className={styles.model}>{modelName}</span>}
      {createdAt && (
        <time className={styles.date} dateTime={createdAt} title={formatDateDmy(createdAt)}>
          {formatRelativeDate(createdAt, t, locale)}
        </time>
      )}
    </header>
  );
}

export function MessageHeader({ message, look }: { message: ChatMessage; look: MessageLook }) {
  const { isAssistant, label, chatModel, createdAt } = message;
  if (isAssistant) {
    const modelName = chatModel && look.modelNameOf?.(chatModel);
    return <AssistantHeader label={label} modelName={modelName} createdAt={createdAt} />;
  }
  return (
    <header className={styles.header}>
      <b>{label || look.userName}</b>
      <UserAvatar name={look.userName} picture={look.userPicture} />
    </header>
  );
}
