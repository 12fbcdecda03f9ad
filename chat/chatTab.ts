// The tabs that the list of chats also shows, such as the image studio. Each tab has an id like a chat. The page passes
// the tabs to `ChatScreen` as a prop, so that the code of the chats doesn't import the code of the tabs.
import type { ComponentType } from 'react';
import type { AttachmentKind } from '~/attachments/attachmentRules';
import type { Translate } from '~/foundation/format/translate';

/** The props of a screen that the user opens from the chat list like a chat, such as the image studio. */
export interface ChatTabScreenProps {
  /** Opens the list of chats. Missing if the list is visible beside the tab. */
  onOpenList?: () => void;
}

/** A tab is a screen that the user opens from the chat list like a chat, such as the image studio. */
export interface ChatTab {
  /** The tab's id, a negative number. In the URL, it is the value of the parameter "chat_id". */
  id: number;
  /** Returns the tab's name, which begins with an emoji. */
  titleIn: (t: Translate) => string;
  /** The test id of the tab's entry in the menu beside the composer. */
  testId: string;
  /**
   * The component that shows the tab. Its code loads when the tab first opens. The component is mounted only while the
   * tab is open, so running work must be in a store.
   */
  Screen: ComponentType<ChatTabScreenProps>;
  /** A hook that returns what the list of chats shows at the tab's entry. */
  useStatus: () => { isBusy: boolean; hasUnread: boolean };
  /** The tab takes over chat messages that the service refuses with this type of error, such as "ImageIntentError". */
  requestType: string;
  /**
   * What the tab makes. When the tab takes over a refused chat message, this limits how many of its photos come along.
   */
  kind: AttachmentKind;
  /**
   * Orders the picture or film that a refused chat message asks for, or keeps the request in the tab if that fails.
   * `photos` are the ids of the message's photos. Right after this call, the tab is opened, unless the user has left
   * the chat. Resolves once a reload of the page can no longer lose the message.
   */
  takeRequest: (prompt: string, photos: readonly string[]) => Promise<void>;
}
