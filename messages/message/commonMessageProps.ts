import type { MessageActions } from '../chatViewProps';
import type { ChatMessage, MessageKind } from '../types';

/** What all messages of a window share. It changes seldom, since every message is drawn again when it does. */
export interface CommonMessageProps {
  kindOf: (message: ChatMessage) => MessageKind;
  /** A model's name for people. */
  modelNameOf?: (model: string) => string;
  userName: string;
  userPicture?: string | null;
  collapseTextLimit: number;
  isReadOnly: boolean;
  isSignedIn: boolean;
  actions: MessageActions;
  onRunHtml?: (html: string) => void;
}
