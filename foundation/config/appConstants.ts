// Values that several features share.

/** The ids of the studio and of the film tab. In the address they take the place of a chat's id. */
export const IMAGE_CHAT_ID = -2;
export const VIDEO_CHAT_ID = -5;
export const CHAT_ROUTE = '/chat';
export const PROFILE_TAB_PARAM = 'tab';

/** The id of a greeting that the client itself adds to a chat. */
export const GREET_MESSAGE_ID = 'GREET_MESSAGE_ID';

export const MAX_IMAGES_PER_EDIT = 4;
export const SEARCH_MAX_LENGTH = 200;
