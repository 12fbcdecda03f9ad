// What a message is, for every screen that shows one.
import type { HttpError } from '~/foundation/http/httpError';

/** A file that came with a message. */
export interface Attachment {
  uploadUrl: string;
  /** "SPEECH" is a recorded voice message, "FILE" a document, everything else a picture. */
  type: string;
  name?: string;
}

export interface ChatMessage {
  /** The client's own id. It never changes while the message is on screen. */
  id: string;
  /** The service's id, once it is known. Deleting, reading aloud and running code need it. */
  messageId?: number;
  text: string;
  isAssistant: boolean;
  /** The author's name above the message. */
  label: string;
  /** The model that answered, or that was asked. */
  chatModel?: string;
  createdAt?: string;

  /** Suggested questions under an answer. */
  buttons?: string[];
  reasoning?: string;
  isReasoningActive?: boolean;

  images?: string[];
  imageUrl?: string;
  speechUrl?: string;
  file?: Attachment;
  files?: Attachment[];

  /** The message stands for an answer that failed. */
  error?: HttpError;
  isEditing?: boolean;
  isMarkedToDelete?: boolean;
  /** Added by the client alone, such as the question whether links are to be read: the service knows nothing of it. */
  isLocal?: boolean;
}

/** How a message is drawn. */
export type MessageKind = 'text' | 'image' | 'video' | 'file' | 'error' | 'error-image' | 'error-video';
