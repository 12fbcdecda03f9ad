// Special ids and other fixed values of chats.
export const NEW_CHAT_ID = 0;
export const ASSISTANT_CREATE_TAB_ID = -3;
/** The folder id of chats that are in no folder. */
export const ROOT_FOLDER_ID = 0;
export const CHAT_FROM_SITE = 1;
export const CHAT_FROM_EXTENSION = 2;
export const DEFAULT_CHAT_CATEGORY = 'common';
export const ALL_CATEGORIES = 'all';
