/*
 * Draws the line above a message. An answer shows its label, the model's name and its date, while
 * a question shows the user's avatar and name. `MessageHeader` chooses between the two by
 * `isAssistant` and hands answers to `AssistantHeader`, which takes plain values and so needs no
 * message. For a signed-in user the name also carries a tooltip, whose plan comes from the user
 * store and not from the message.
 */
import { getAssetPath } from '~/foundation/format/assets';
import { formatDateDmy, formatRelativeDate } from '~/foundation/format/dates';
import { useLanguage } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { UserAvatar } from '~/frame/header/UserAvatar';
import { getPlanDisplayName } from '~/plans/plans';
import type { ChatMessage } from '../types';
import type { CommonMessageProps } from './commonMessageProps';
import styles from './MessageHeader.module.css';

interface AssistantHeaderProps {
  label: string;
  modelName?: string;
  createdAt?: string;
}

/** Shows the line above an answer or a greeting: the assistant's name, the model and the date. */
export function AssistantHeader({ label, modelName, createdAt }: AssistantHeaderProps) {
  const { t, locale } = useLanguage();
  return (
    <header className={styles.header}>
      <img src={getAssetPath('logo.svg')} alt="" width={27} height={27} />
      <h2>{label}</h2>
      {modelName && <span className={styles.model}>{modelName}</span>}
      {createdAt && (
        <time className={styles.date} dateTime={createdAt}>
          <TouchTooltip label={formatDateDmy(createdAt)}>{formatRelativeDate(createdAt, t, locale)}</TouchTooltip>
        </time>
      )}
    </header>
  );
}

/** Shows the line above a message, with the name of the user or the assistant. */
export function MessageHeader({ message, commonProps }: { message: ChatMessage; commonProps: CommonMessageProps }) {
  const { isAssistant, label, chatModel, createdAt } = message;
  if (isAssistant) {
    // The name stays empty if the message has no model or the chat supplies no `modelNameOf`, and
    // the header then leaves out that part.
    const modelName = chatModel && commonProps.modelNameOf?.(chatModel);
    return <AssistantHeader label={label} modelName={modelName} createdAt={createdAt} />;
  }
  // The message's own label takes precedence over the account's name. The avatar doesn't follow it
  // and keeps using `userName`.
  const name = label || commonProps.userName;
  return (
    <header className={styles.header}>
      <UserAvatar name={commonProps.userName} picture={commonProps.userPicture} />
      <h2>{commonProps.isSignedIn ? <PlanTooltip>{name}</PlanTooltip> : name}</h2>
    </header>
  );
}

/** Adds a tooltip with the name of the user's plan. */
function PlanTooltip({ children }: { children: string }) {
  const { t } = useLanguage();
  // Selecting just the type yields undefined both without a user and without a subscription.
  const type = userStore(({ user }) => user?.subscription?.type);
  // A type without a display name is shown as it is, in capitals: `abc` becomes `ABC`. Without any
  // type, the tooltip says that there is no subscription.
  const plan = getPlanDisplayName(type) || type;
  return (
    <TouchTooltip label={plan?.toUpperCase() || t('common:no_subscription')} openDelay={300}>
      {children}
    </TouchTooltip>
  );
}
