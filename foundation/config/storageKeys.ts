// Names under which the browser keeps the interface's state. Users have them stored: never rename a value.
export const storageKeys = {
  CONTENT_WIDTH: 'default_width',
  IS_NEWS_SHOWN: 'hide_news', // despite its name, true while the news shows
  SEEN_NEWS_COUNT: 'news_quantity',
  APP_TYPE: 'appType',
  IS_TELEGRAM_TAB: 'is_telegram_tab',
  LOGIN_FROM: 'loginFrom',
  ANONYMOUS_ID: 'anonymous_id', // a cookie
  OPEN_FOLDERS: 'is_open_folders',

  CHAT_INPUT_DRAFT: 'chatInputDraft', // the window's name and the composer's follow
  EDIT_CHAT_INPUT_DRAFT: 'edit_chat_input_draft',
  CHAT_IN_CREATION: 'chat_in_creation', // of this window; what the service was asked for
  CHATS_IN_DELETION: 'chats_in_deletion', // of this window
  UNSURE_FIELD_PREFIX: 'unsure_field_', // of this window; a chat's field that may be another on the service
  PROMPT_CATEGORY: 'selected_category',
  MODEL_TABS: 'selected_tab_models',

  REALTIME_INSTRUCTIONS: 'realtime_instructions',
  REALTIME_MODEL: 'realtime_model',
  REALTIME_VOICE: 'realtime_voice',

  IMAGE_QUANTITY: 'quantity_generate',
  IS_PROMPT_IMPROVED: 'is_improved',
  IS_MULTI_MODEL: 'is_multi_model',
  IS_MULTI_MODEL_EDIT: 'is_multi_model_edit',
  IMAGE_MODELS: 'models_list',
  IMAGE_EDIT_MODELS: 'edit_models_list',
  IS_EXAMPLE_IMAGE_SHOWN: 'show_example_image',
  IS_EXAMPLE_VIDEO_SHOWN: 'show_example_video',
  UNFINISHED_FILM_PREFIX: 'unfinished_film_', // the order's id follows
  UNFINISHED_PICTURE_PREFIX: 'unfinished_picture_', // a request's id follows, or what the next one is made of
  CLAIMED_MEDIA_PREFIX: 'claimed_media_', // the kind and id of a picture or film whose order is known
  WINDOW_END_PREFIX: 'window_end_', // a window's name follows; when its last page ended
  WINDOW_ID: 'window_id', // of this window, and when its page ended

  UNFINISHED_PAYMENT: 'unfinished_payment',

  VIDEO_WISH_PREFIX: 'pending_video_gen_', // the photo, its name, the model and the words on their way to a film

  FREE_CHAT_MESSAGES: 'free-chat-messages',
  FREE_CHAT_WORDS: 'free-chat-words', // of this window; what a visitor was about to ask, also for pictures and films
  FREE_IMAGE_GENERATIONS: 'free_image_generations',

  // Notices that open by themselves, and whether they still may
  IS_INSTALL_NOTICE_OFF: 'showInstruction', // despite its name, true once the user wants no more of it
  IS_TELEGRAM_OFFER_SHOWN: 'is_show_offer_telegram_connect',
  IS_ADD_USERS_NOTICE_SHOWN: 'is_show_add_users_notify',
  IS_PRICE_LIST_OFFERED: 'is_show_price',
  IS_ONBOARDING_OFFERED: 'is_show_onboarding',
  FREE_LIMIT_NOTICE_PREFIX: 'user_limit_modal_shown_', // the user's id follows

  PAGE_OWNER: 'page_owner', // the id of the user whose entries these are
  GIFT_CODE: 'GIFT_PROMOCODE', // a preference of the phone shell, where there is one
  ARRIVED_GIFT_CODE: 'GIFT_PROMOCODE_arrived', // nobody's yet; a preference, too
  SIGN_UP: 'sign_up', // of this window; the step that was reached, and for which address
  EMAIL_IN_CHANGE: 'email_in_change', // of this window; the address to which a code has gone
  CHOSEN_PLAN: 'chosen_plan', // of this window; a visitor signs in with another party first
  VK_STATE: 'vk_state', // of the sign-in that has left for VK

  /** The window event that carries a new value to every screen that listens. */
  CHANGE_EVENT: 'local_storage_event',
} as const;

/**
 * What belongs to a person and not to the device: it goes when somebody else signs in. Keys of things that were written,
 * attached, ordered or sorted by the user stand here too; a language, a width or a notice's "never again" doesn't.
 * All keys that begin so are meant.
 */
export const PERSONAL_ENTRIES: readonly string[] = [
  storageKeys.CHAT_INPUT_DRAFT,
  storageKeys.EDIT_CHAT_INPUT_DRAFT,
  storageKeys.CHAT_IN_CREATION,
  storageKeys.OPEN_FOLDERS,
  storageKeys.PROMPT_CATEGORY,
  storageKeys.REALTIME_INSTRUCTIONS,
  storageKeys.UNFINISHED_FILM_PREFIX,
  storageKeys.UNFINISHED_PICTURE_PREFIX,
  storageKeys.UNFINISHED_PAYMENT,
  storageKeys.VIDEO_WISH_PREFIX,
  storageKeys.FREE_CHAT_MESSAGES,
  storageKeys.FREE_CHAT_WORDS,
  storageKeys.EMAIL_IN_CHANGE,
  'preference:token', // the copy of a session
];
