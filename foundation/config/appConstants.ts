// Values that several rooms must agree on.

/** The tabs beside the chats stand in the address like chats. */
export const IMAGE_CHAT_ID = -2;
export const VIDEO_CHAT_ID = -5;
export const CHAT_ROUTE = '/chat';
export const PROFILE_TAB_PARAM = 'tab';

/** A greeting that the client itself puts into a chat. */
export const GREET_MESSAGE_ID = 'GREET_MESSAGE_ID';

export const MAX_IMAGES_PER_EDIT = 4;
export const SEARCH_MAX_LENGTH = 200;
