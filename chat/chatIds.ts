// The special values of chats: whatever begins, opens or lists one goes by them.
export const NEW_CHAT_ID = 0;
export const ASSISTANT_CREATE_TAB_ID = -3;
/** The folder of the chats that are in no folder. */
export const ROOT_FOLDER_ID = 0;
export const CHAT_FROM_SITE = 1;
export const CHAT_FROM_EXTENSION = 2;
export const DEFAULT_CHAT_CATEGORY = 'common';
export const ALL_CATEGORIES = 'all';
