// Where a chat screen meets the chat window: the window draws, the screen knows what a press means.
import type { ReactNode } from 'react';
import type { UserRecord } from '~/foundation/api/types';
import type { HttpError } from '~/foundation/http/httpError';
import type { ChatMessage, MessageKind } from './types';

/** A button under the last answer that says something for the user. */
export interface AnswerChoice {
  label: string;
  onChoose: () => void;
}

/** Every message holds them, so they must stay the same from one drawing of the window to the next. */
export interface MessageActions {
  /** First press marks the message and its pair, the second deletes them. */
  onDelete?: (message: ChatMessage) => void;
  onCancelDelete?: (message: ChatMessage) => void;
  onEdit?: (message: ChatMessage) => void;
  onCancelEdit?: () => void;
  /** A message is edited in place where this is given, otherwise in the main composer. */
  onSubmitEdit?: (text: string) => Promise<void> | void;
  /** Sends the question before a failed answer again. */
  onRepeat?: (question: string) => void;
  /** Reads a message aloud, or ends the reading. */
  onToggleSpeech?: (message: ChatMessage) => void;
  onDeleteMedia?: (message: ChatMessage) => void;
  /** A press of one of the message's `mediaButtons`. */
  onMediaButton?: (message: ChatMessage, button: string) => void;
}

export interface InputMenuItem {
  title: string;
  icon?: ReactNode;
  testId?: string;
  onClick: () => void;
  isLoading?: boolean;
}

export interface ContextCalculation {
  requestLengthCoefficient: number;
  decreasedRequestCount: number;
}

/** What a long message will cost, asked for while it is typed. */
export interface CostHint {
  calculation?: ContextCalculation;
  isLoading: boolean;
  /** Asked a moment after the last letter. */
  requestCost: (text: string) => void;
  /** The cost is asked for again when this changes: the chat, its model and its prompt. */
  refreshKey?: string;
  isShown: boolean;
  onHide: () => void;
}

export interface ComposerProps {
  placeholder: string;
  onSubmit: (text: string) => void;
  /** An answer is awaited: the composer keeps its text and says so. */
  isBusy: boolean;
  /** The composer takes the focus when this changes, except on phones and in frames. */
  focusKey?: string;
  /** Whose unsent text this is: the chat's `key`, or one of its own for a message that is edited here. */
  draftKey?: string;
  /** Text to begin with; a new one replaces what is there only when the user has typed nothing. */
  draft?: string;
  hasAttachments?: boolean;
  /** The strip of attached files above the text. */
  attachments?: ReactNode;
  onPaste?: (event: React.ClipboardEvent) => void;
  /** The menu at the composer's left. */
  menuActions?: InputMenuItem[];
  /** Buttons in the composer, such as the microphone. */
  tools?: ReactNode;
  costHint?: CostHint;
  /** Shows the keys that open a new chat. */
  hasShortcutHint?: boolean;
}

/** The row above the messages. Each place may stay empty. */
export interface ControlPanelSlots {
  modelSwitcher?: ReactNode;
  prompts?: ReactNode;
  settings?: ReactNode;
  search?: ReactNode;
  tokens?: ReactNode;
  /** A heading, such as an assistant's name. */
  title?: string;
}

export interface ChatViewProps {
  /** The list starts afresh, at its end, for each chat. */
  chatKey?: string;
  messages: ChatMessage[];
  /** Text chats decide by the message itself; the media tabs bring their own rule. */
  kindOf?: (message: ChatMessage) => MessageKind;
  isLoadingMessages?: boolean;
  /** An answer is awaited and nothing of it has come. */
  isLoading: boolean;
  /** The last message is still being written. */
  isStreamRunning?: boolean;
  /** Why the chat's last request failed. */
  error?: HttpError | null;
  onRepeatRequest?: () => void;
  /** The user has requests, or an assistant's tokens, to pay for another try. */
  canPay?: boolean;

  user?: UserRecord;
  displayedUsername?: string;
  /** A model's name for people, without marks. */
  modelNameOf?: (model: string) => string;
  isReadOnly?: boolean;
  collapseTextLimit?: number;
  /** Offers to run an answer's web page. Must stay the same, too. */
  onRunHtml?: (html: string) => void;

  panel?: ControlPanelSlots;
  /** Shown while the chat has no messages. */
  placeholder?: ReactNode;
  /** Whether there are questions below the placeholder isn't known yet. They would move it. */
  isPlaceholderDelayed?: boolean;
  /** Keys of prompt examples for an empty chat. */
  questions?: string[];
  /** Shown after the messages: a sign that something is awaited, or what can be done next. */
  loader?: ReactNode;
  answerChoices?: AnswerChoice[];
  actions?: MessageActions;
  /** The marked messages are on their way out. */
  isDeleting?: boolean;
  /** Sends a text that the window itself offers: a suggested question under an answer. */
  onSubmit: (text: string) => void;

  /** Without one the chat can only be read. */
  composer?: ComposerProps;
  aboveComposer?: ReactNode;
  /** Files are being dragged over the page: the place to drop them lies over the composer. */
  isDragActive?: boolean;
  /** Opens the panel beside the window, where there is no room for it. */
  onOpenSidebar?: () => void;
}
