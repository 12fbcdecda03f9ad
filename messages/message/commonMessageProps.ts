import type { MessageActions } from '../chatViewProps';
import type { ChatMessage, MessageKind } from '../types';

/**
 * The props that all messages of a chat window share. This object must rarely change, because each change draws every
 * message again.
 */
export interface CommonMessageProps {
  kindOf: (message: ChatMessage) => MessageKind;
  /** Returns a model's display name. */
  modelNameOf?: (model: string) => string;
  userName: string;
  userPicture?: string | null;
  collapseTextLimit: number;
  isReadOnly: boolean;
  isSignedIn: boolean;
  isOneOfSeveralChats: boolean;
  actions: MessageActions;
  onRunHtml?: (html: string) => void;
}
