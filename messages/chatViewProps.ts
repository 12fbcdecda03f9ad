// The props of `ChatView`. `ChatView` draws a chat, and the screen around it decides what each button does.
import type { ReactNode } from 'react';
import type { UserRecord } from '~/foundation/api/types';
import type { HttpError } from '~/foundation/http/httpError';
import type { ChatMessage, MessageKind } from './types';

/** A button below the last answer that replies for the user, such as "Continue". */
export interface AnswerChoice {
  label: string;
  onChoose: () => void;
}

/**
 * Functions for the buttons of a message, such as "Delete". Every message gets this object. It must stay the same
 * between renders, otherwise all messages are drawn again.
 */
export interface MessageActions {
  /** The first press marks the message and its pair (a question and its answer). The second press deletes both. */
  onDelete?: (message: ChatMessage) => void;
  onCancelDelete?: (message: ChatMessage) => void;
  onEdit?: (message: ChatMessage) => void;
  onCancelEdit?: () => void;
  /** If this function is given, a message is edited in its own place, otherwise in the main composer. */
  renderEditor?: (message: ChatMessage) => ReactNode;
  /** Sends the text of a question again, as a new message, after its answer has failed. */
  onRepeat?: (question: string) => void;
  /** Reads a message aloud, or stops the reading. */
  onToggleSpeech?: (message: ChatMessage) => void;
  onDeleteMedia?: (message: ChatMessage) => void;
  /** Called when the user presses a button from `mediaButtons`, such as "Repeat" below a film. */
  onMediaButton?: (message: ChatMessage, button: string) => void;
}

/** An entry of the menu on the left side of the composer. */
export interface InputMenuItem {
  title: string;
  icon?: ReactNode;
  testId?: string;
  onClick: () => void;
  isLoading?: boolean;
}

/** The service's calculation of what the next message costs. */
export interface ContextCalculation {
  requestLengthCoefficient: number;
  decreasedRequestCount: number;
}

/** What the composer needs to show the cost of the next message. */
export interface CostHint {
  calculation?: ContextCalculation;
  isLoading: boolean;
  /** Called when the user has stopped typing for a moment. */
  requestCost: (text: string) => void;
  /** When this key changes, the cost is requested again. See `useCostHint`. */
  refreshKey?: string;
  isShown: boolean;
  onHide: () => void;
}

export interface ComposerProps {
  /** The id of the text area. */
  fieldId?: string;
  placeholder: string;
  onSubmit: (text: string) => void;
  /** An answer is awaited or a file is uploading. The composer keeps its text, and asks the user to wait. */
  isBusy: boolean;
  /** The composer takes no input, because its chat isn't loaded yet. */
  isInert?: boolean;
  /** When this value changes, the composer takes the focus, except on phones and in frames. */
  focusKey?: string;
  /** The key of the draft: the chat's `key`, or a separate key while a message is edited in this composer. */
  draftKey?: string;
  /** A prefilled text. It replaces an earlier prefilled text, but never a text that the user has typed or changed. */
  draft?: string;
  hasAttachments?: boolean;
  /** The attached files, shown above the text. */
  attachments?: ReactNode;
  onPaste?: (event: React.ClipboardEvent) => void;
  /** The menu on the left side of the composer. */
  menuActions?: InputMenuItem[];
  /** Buttons in the composer, such as the microphone. */
  tools?: ReactNode;
  costHint?: CostHint;
  /** Shows which keys begin a new line and open a new chat. */
  hasShortcutHint?: boolean;
}

/** The controls in the row above the messages. All of them are optional. */
export interface ControlPanelSlots {
  modelSwitcher?: ReactNode;
  prompts?: ReactNode;
  settings?: ReactNode;
  /** In the video tab, a link to the gallery. */
  gallery?: ReactNode;
  tokens?: ReactNode;
  /** A heading, such as an assistant's name. */
  title?: string;
}

export interface ChatViewProps {
  /** The React key of the message list, so that each chat gets a new list, which starts at its end. */
  chatKey?: string;
  messages: ChatMessage[];
  /** Decides how a message is drawn. Without this function, `messageKindInTextChat` decides. */
  kindOf?: (message: ChatMessage) => MessageKind;
  isLoadingMessages?: boolean;
  /** An answer is awaited, and no part of it has arrived. */
  isLoading: boolean;
  /** The last message is still growing. */
  isStreamRunning?: boolean;
  /** Why the chat's last request failed. */
  error?: HttpError | null;
  onRepeatRequest?: () => void;
  /**
   * The user has any requests left, or any tokens in an assistant's chat. Then an error message that offers a plan or
   * tokens has the button "Repeat", too.
   */
  canPay?: boolean;

  user?: UserRecord;
  displayedUsername?: string;
  /** Returns a model's display name, without marks such as ⚡. */
  modelNameOf?: (model: string) => string;
  isReadOnly?: boolean;
  /**
   * The page shows several chats at once. Long questions are cut earlier there, and the chats' elements have no ids,
   * because an id can exist only once.
   */
  isOneOfSeveralChats?: boolean;
  /** Runs the web page that an answer contains. It must stay the same function between renders, like `actions`. */
  onRunHtml?: (html: string) => void;

  panel?: ControlPanelSlots;
  /** Shown while the chat has no messages. */
  placeholder?: ReactNode;
  /** An empty chat opens at its end, because what `loader` shows is more important than the placeholder. */
  opensAtEnd?: boolean;
  /** Example prompts may still appear below the placeholder and move it, so it is shown a little later. */
  isPlaceholderDelayed?: boolean;
  /** The translation keys of example prompts, which are shown in an empty chat. */
  questions?: string[];
  /** Shown after the messages, for example while an answer is awaited. */
  loader?: ReactNode;
  answerChoices?: AnswerChoice[];
  actions?: MessageActions;
  /** The messages that the user has marked with the delete button are being deleted. */
  isDeleting?: boolean;
  /** Sends a text that `ChatView` itself offers, such as a suggested question below an answer. */
  onSubmit: (text: string) => void;

  /** Without these props the chat can only be read. */
  composer?: ComposerProps;
  aboveComposer?: ReactNode;
  /** The user drags files over the chat, so a hint that they can drop them covers the composer. */
  isDragActive?: boolean;
  /** Opens the list of chats. Given only while that list isn't shown beside the chat. */
  onOpenSidebar?: () => void;
}
