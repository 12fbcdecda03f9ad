// Names under which the browser keeps the interface's state. Users have them stored: never rename a value.

/**
 * Whose an entry is. The browser's stays for everybody: a width, a notice's "never again", ids that say nothing of anybody.
 * A visitor's goes with him through the way in. A person's, such as what he has written, ordered, sorted or chosen, goes
 * when somebody else signs in, and what is unsent as soon as he signs out.
 */
type Owner = 'browser' | 'visitor' | 'person' | 'unsent';

const KEYS = {
  CONTENT_WIDTH: ['default_width', 'browser'],
  IS_NEWS_SHOWN: ['hide_news', 'browser'], // despite its name, true while the news shows
  SEEN_NEWS_COUNT: ['news_quantity', 'browser'],
  APP_TYPE: ['appType', 'browser'],
  IS_TELEGRAM_TAB: ['is_telegram_tab', 'browser'],
  LOGIN_FROM: ['loginFrom', 'browser'],
  ANONYMOUS_ID: ['anonymous_id', 'browser'], // a cookie
  OPEN_FOLDERS: ['is_open_folders', 'person'],

  CHAT_INPUT_DRAFT: ['chatInputDraft', 'person'], // the window's name and the composer's follow
  EDIT_CHAT_INPUT_DRAFT: ['edit_chat_input_draft', 'unsent'],
  CHAT_IN_CREATION: ['chat_in_creation', 'person'], // of this window; what the service was asked for
  CHATS_IN_DELETION: ['chats_in_deletion', 'browser'], // of this window
  UNCONFIRMED_FIELD_PREFIX: ['unsure_field_', 'browser'], // of this window; a chat's field that may be another on the service
  PROMPT_CATEGORY: ['selected_category', 'person'],
  MODEL_PICKER_VIEWS: ['selected_tab_models', 'browser'],

  REALTIME_INSTRUCTIONS: ['realtime_instructions', 'person'],
  REALTIME_MODEL: ['realtime_model', 'person'],
  REALTIME_VOICE: ['realtime_voice', 'person'],

  IMAGE_QUANTITY: ['quantity_generate', 'person'],
  IS_PROMPT_IMPROVED: ['is_improved', 'person'],
  IS_MULTI_MODEL: ['is_multi_model', 'person'],
  IS_MULTI_MODEL_EDIT: ['is_multi_model_edit', 'person'],
  IMAGE_MODELS: ['models_list', 'person'],
  IMAGE_EDIT_MODELS: ['edit_models_list', 'person'],
  IS_EXAMPLE_IMAGE_SHOWN: ['show_example_image', 'browser'],
  IS_EXAMPLE_VIDEO_SHOWN: ['show_example_video', 'browser'],
  UNFINISHED_FILM_PREFIX: ['unfinished_film_', 'person'], // the order's id follows
  UNFINISHED_PICTURE_PREFIX: ['unfinished_picture_', 'person'], // a request's id follows, or what the next one is made of
  CLAIMED_MEDIA_PREFIX: ['claimed_media_', 'browser'], // the kind and id of a picture or film whose order is known
  BROWSER_TAB_END_PREFIX: ['window_end_', 'browser'], // a window's name follows; when its last page ended
  BROWSER_TAB_ID: ['window_id', 'browser'], // of this window, and when its page ended

  UNFINISHED_PAYMENT: ['unfinished_payment', 'person'], // what was bought follows where nobody could verify it

  VIDEO_HAND_OVER_PREFIX: ['pending_video_gen_', 'unsent'], // the photo, its name, the model and the words on their way to a film

  FREE_CHAT_MESSAGES: ['free-chat-messages', 'unsent'],
  FREE_CHAT_WORDS: ['free-chat-words', 'unsent'], // of this window; a visitor's, then his who signs in
  FREE_IMAGE_GENERATIONS: ['free_image_generations', 'browser'],

  // Notices that open by themselves, and whether they still may
  IS_INSTALL_NOTICE_OFF: ['showInstruction', 'browser'], // despite its name, true once the user wants no more of it
  IS_TELEGRAM_OFFER_SHOWN: ['is_show_offer_telegram_connect', 'browser'],
  IS_ADD_USERS_NOTICE_SHOWN: ['is_show_add_users_notify', 'browser'],
  IS_PRICE_LIST_OFFERED: ['is_show_price', 'browser'],
  IS_ONBOARDING_OFFERED: ['is_show_onboarding', 'browser'],
  FREE_LIMIT_NOTICE_PREFIX: ['user_limit_modal_shown_', 'browser'], // the user's id follows

  PAGE_OWNER: ['page_owner', 'browser'], // the id of the user whose entries these are
  IS_SIGNED_OUT: ['is_signed_out', 'browser'], // by that user himself, who isn't back yet
  GIFT_CODE: ['GIFT_PROMOCODE', 'browser'], // a preference of the phone shell, where there is one
  ARRIVED_GIFT_CODE: ['GIFT_PROMOCODE_arrived', 'visitor'], // nobody's yet; a preference, too
  SIGN_UP: ['sign_up', 'visitor'], // of this window; the step that was reached, and for which address
  EMAIL_IN_CHANGE: ['email_in_change', 'person'], // of this window; the address to which a code has gone
  CHOSEN_PLAN: ['chosen_plan', 'visitor'], // of this window; a visitor signs in with another party first
  VK_STATE: ['vk_state', 'visitor'], // of the sign-in that has left for VK

  /** The window event that carries a new value to every screen that listens. */
  CHANGE_EVENT: ['local_storage_event', 'browser'],
} as const satisfies Record<string, readonly [key: string, owner: Owner]>;

type Keys = typeof KEYS;

export const storageKeys = Object.fromEntries(Object.entries(KEYS).map(([name, [key]]) => [name, key])) as {
  readonly [Name in keyof Keys]: Keys[Name][0];
};

const keysOwnedBy = (...owners: Owner[]): string[] =>
  Object.values(KEYS).flatMap(([key, owner]) => (owners.includes(owner) ? key : []));

/** All keys that begin so are meant. The last one is the copy of a session. */
export const PERSONAL_KEY_PREFIXES: readonly string[] = [...keysOwnedBy('person', 'unsent'), 'preference:token'];

/** Drafts and orders are of both kinds: whoever keeps them tells what of them is unsent. */
export const UNSENT_KEY_PREFIXES: readonly string[] = keysOwnedBy('unsent');
