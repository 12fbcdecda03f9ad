// Values that several features share.

/** The id of the studio. In the address, it takes the place of a chat's id. */
export const IMAGE_CHAT_ID = -2;
/** The id of the film tab. In the address, it takes the place of a chat's id. */
export const VIDEO_CHAT_ID = -5;
export const CHAT_ROUTE = '/chat';
/** The query parameter that names the open tab of the profile page. */
export const PROFILE_TAB_PARAM = 'tab';

/** The id reserved for a greeting in a chat. Nothing uses it yet. */
export const GREET_MESSAGE_ID = 'GREET_MESSAGE_ID';

/** Limits how many pictures the user can send in one request to edit pictures. */
export const MAX_IMAGES_PER_EDIT = 4;
/** Limits the text in the search fields of the gallery and the prompts. */
export const SEARCH_MAX_LENGTH = 200;
