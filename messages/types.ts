// The types of a message, for every screen that shows messages.
import type { HttpError } from '~/foundation/http/httpError';
import type { ProgressConfig } from './progress/generationTimes';

/** A file that was sent with a message. */
export interface Attachment {
  uploadUrl: string;
  /**
   * "SPEECH" is a recorded voice message. With other types, such as "FILE", the ending of `name` tells whether the file
   * is a picture.
   */
  type: string;
  name?: string;
}

/** A picture or a film that is still being made. */
export interface AwaitedMedia {
  kind: 'image' | 'video';
  id?: string | number;
  progressConfig?: ProgressConfig;
  createdAt?: Date | string;
}

/**
 * A question or an answer as the chat shows it. Visitors' messages are stored in the browser (`free-chat-messages`), so
 * the fields keep their names.
 */
export interface ChatMessage {
  /** The client's own id. It never changes while the message is on screen. */
  id: string;
  /** The service's id, once it is known. Deleting a message, reading it aloud and running its code need this id. */
  messageId?: number;
  text: string;
  isAssistant: boolean;
  /**
   * The author's name above the message: the user's, or "Tavrin" for an answer. An answer also shows its model's
   * name there, from `chatModel`.
   */
  label: string;
  /** Of an answer, the model that wrote it. Of a question, the model that was asked. */
  chatModel?: string;
  createdAt?: string;

  /** Suggested questions, shown below an answer. */
  buttons?: string[];
  reasoning?: string;
  isReasoningActive?: boolean;

  images?: string[];
  imageUrl?: string;
  /** The address of a film. `previewUrl` is a still picture of the film. */
  videoUrl?: string;
  previewUrl?: string;
  /** What the service can do next with the picture or film, such as "repeat". */
  mediaButtons?: string[];
  /** A picture or film that is still being made for this message. */
  awaitedMedia?: AwaitedMedia;
  speechUrl?: string;
  file?: Attachment;
  files?: Attachment[];

  /** Set if the request for an answer failed. Then this message stands in the place of the answer. */
  error?: HttpError;
  isEditing?: boolean;
  isMarkedToDelete?: boolean;
  /**
   * The text of an answer that this page has received, complete or not. The field is removed once the service has
   * surely stored the answer. Until then, a stored answer that begins with this text is taken for the same answer.
   */
  heard?: string;
  /**
   * True if the answer broke off, and the client no longer waits for the rest. Then `heard` isn't enough to find the
   * answer that the service has stored, because several answers may begin with the same words. So the client also
   * compares the question above the answer.
   */
  hasEnded?: boolean;
  /**
   * Of a question with a document: the user's own text without the document's text, because the service may store only
   * the user's text.
   */
  ownText?: string;
  /**
   * For a question that was sent from this page, and for its answer: the service's id of the last message above the
   * question. Newer messages have higher ids, so the client looks for the stored question and answer only among the
   * messages with higher ids. The constants `UNKNOWN_AFTER` and `KEEPS_PLACE` are special values.
   */
  after?: number;
  /**
   * The user can't edit or delete this message, because the service hasn't stored it. An example is the question
   * whether links should be read.
   */
  isLocal?: boolean;
}

/** How a message is drawn. */
export type MessageKind = 'text' | 'image' | 'video' | 'file' | 'error' | 'error-image' | 'error-video';
