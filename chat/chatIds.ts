// Special ids and other fixed values of chats.
/** The id of a chat that the service hasn't created yet. */
export const NEW_CHAT_ID = 0;
/** If the page's URL contains this chat id, the dialog for a new assistant opens. */
export const ASSISTANT_CREATE_TAB_ID = -3;
/** The folder id of chats that are in no folder. */
export const ROOT_FOLDER_ID = 0;
/** The value of `from` for chats that were created on this site, not in the browser extension. */
export const CHAT_FROM_SITE = 1;
/** The value of `from` for chats that were created in the browser extension. */
export const CHAT_FROM_EXTENSION = 2;
/** The subject of a chat until the service has found out what the chat is about. */
export const DEFAULT_CHAT_CATEGORY = 'common';
/** The chosen subject while the chat list shows chats about all subjects. */
export const ALL_CATEGORIES = 'all';

/** The subjects by which the service sorts chats, and "all". */
export const chatCategories = [
  'all',
  'common',
  'education',
  'science',
  'tech',
  'coding',
  'food',
  'sport',
  'health',
  'psychology',
  'music',
  'art',
  'humor',
  'game',
  'travel',
  'script',
  'business',
  'foreign_languages',
] as const;

export type ChatCategory = (typeof chatCategories)[number];
