// A screen that stands beside the chats under an id of its own, such as the one that makes pictures. The page hands them
// in: the chats don't know what their neighbours do.
import type { ComponentType } from 'react';
import type { AttachmentKind } from '~/attachments/attachmentRules';
import type { Translate } from '~/foundation/format/translate';

export interface ChatTabScreenProps {
  /** Given where the list of chats does not stand beside the screen. */
  onOpenList?: () => void;
}

export interface ChatTab {
  /** What the address names it by: a negative "chat_id". */
  id: number;
  /** Its name begins with a little picture, as those of the chats do. */
  titleIn: (t: Translate) => string;
  /** Names its entry in the menu beside the composer for tests. */
  testId: string;
  /** Loads its code when it is first shown. It stays mounted only while it is open: running work lives in its stores. */
  Screen: ComponentType<ChatTabScreenProps>;
  /** A hook: what the list of chats shows at the tab's entry. */
  useStatus: () => { isBusy: boolean; hasUnread: boolean };
  /** The type of refusal by which the service says that a message asked for what this tab makes. */
  requestType: string;
  /** What it makes, and so which photos of the message it can take. */
  kind: AttachmentKind;
  /**
   * Gets such a message, with its photos by their ids, also from a chat that the user has left. The tab is opened right
   * after. Resolves when a reload no longer loses the request there.
   */
  takeRequest: (prompt: string, photos: readonly string[]) => Promise<void>;
}
