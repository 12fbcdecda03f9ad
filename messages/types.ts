// What a message is, for every screen that shows one.
import type { HttpError } from '~/foundation/http/httpError';
import type { ProgressConfig } from './progress/generationTimes';

/** A file that came with a message. */
export interface Attachment {
  uploadUrl: string;
  /** "SPEECH" is a recorded voice message, "FILE" a document, everything else a picture. */
  type: string;
  name?: string;
}

/** A picture or a film in the making. */
export interface AwaitedMedia {
  kind: 'image' | 'video';
  id?: string | number;
  progressConfig?: ProgressConfig;
  createdAt?: Date | string;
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
  /** A film, and its still picture. */
  videoUrl?: string;
  previewUrl?: string;
  /** What the service can do next with the picture or film, such as "repeat". */
  mediaButtons?: string[];
  /** What is still being made for the message. */
  awaitedMedia?: AwaitedMedia;
  speechUrl?: string;
  file?: Attachment;
  files?: Attachment[];

  /** The message stands for an answer that failed. */
  error?: HttpError;
  isEditing?: boolean;
  isMarkedToDelete?: boolean;
  /**
   * What has come of an answer here, be it half or whole, until the service is known to have it: only what begins so is to
   * be taken for it.
   */
  heard?: string;
  /** Half an answer that gets no longer: only what is stored beside its question is to be taken for it. */
  hasEnded?: boolean;
  /** Of a question, without the words of its document: the service may have it so. */
  ownText?: string;
  /**
   * Of what was written on this page: the service's id of the last message that stood here when it was sent. An answer of
   * the service's gets one, too, once it has found its question. What has none came from the service and may be moved.
   */
  after?: number;
  /** Added by the client alone, such as the question whether links are to be read: the service knows nothing of it. */
  isLocal?: boolean;
}

/** How a message is drawn. */
export type MessageKind = 'text' | 'image' | 'video' | 'file' | 'error' | 'error-image' | 'error-video';
