// Values that several screens must agree on.

// Chats and their list
export const NEW_CHAT_ID = 0;
export const IMAGE_CHAT_ID = -2;
export const ASSISTANT_CREATE_TAB_ID = -3;
export const VIDEO_CHAT_ID = -5;
/** The folder of the chats that are in no folder. */
export const ROOT_FOLDER_ID = 0;
export const CHAT_FROM_SITE = 1;
export const CHAT_FROM_EXTENSION = 2;
export const CHAT_ROUTE = '/chat';
export const DEFAULT_CHAT_CATEGORY = 'common';
export const ALL_CATEGORIES = 'all';
export const DROP_ZONE_WEB = 'dndWeb';

// Messages that the client itself puts into a chat
export const GREET_MESSAGE_ID = 'GREET_MESSAGE_ID';

// Buttons under pictures and videos
export const ANIMATE_PHOTO_BUTTON = 'animate_photo';
export const EDIT_PHOTO_BUTTON = 'edit_photo';
export const REPEAT_BUTTON = 'repeat';

// How much one request may carry
export const MAX_ATTACHED_FILES = 10;
export const MAX_IMAGES_PER_EDIT = 4;
export const MAX_CONCURRENT_GENERATIONS = 4;
export const MAX_IMAGE_MODELS = 5;
export const MAX_TEXT_MODELS = 6;
export const DEFAULT_GENERATION_QUANTITY = 1;

// Lengths of texts, in characters
export const SEARCH_MAX_LENGTH = 200;
export const PROMPT_MAX_LENGTH = 4000;
export const PROMPT_PREVIEW_LENGTH = 180;
export const PROMPT_PREVIEW_LENGTH_SHORT = 90;
export const COLLAPSE_TEXT_LIMIT = 800;
export const COLLAPSE_TEXT_LIMIT_SHORT = 200;

// Gallery
export const GALLERY_PAGE_SIZE = 20;
export const GALLERY_FIRST_OFFSET = 0;
/** How many items take the place of a deleted one. */
export const GALLERY_REFILL_COUNT = 1;
export const GALLERY_MIN_SEARCH_LENGTH = 3;

// Widths, in pixels
/** Below this the content column narrows and the news moves to a drawer. */
export const MIN_SIDEBAR_WIDTH = 250;

// Address keys of the settings and the profile
export const SETTINGS_OPEN_PARAM = 'open';
export const SETTINGS_SECTION_VIDEO = 'video';
export const SETTINGS_SECTION_IMAGE = 'image';
export const SETTINGS_SECTION_ONBOARDING = 'onboarding';
export const PROFILE_TAB_PARAM = 'tab';

// Generation
export const VIDEO_POLL_INTERVAL_MS = 60_000;
export const VIDEO_POLL_MAX_ATTEMPTS = 20;
export const PROGRESS_MAX = 100;
