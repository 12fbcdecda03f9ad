// The keys of most entries that the client stores in the browser, such as drafts, orders and settings. Never change the
// text of a key, because the browsers of our users hold entries of earlier releases.

/**
 * Tells whether a sign-in or a sign-out deletes an entry:
 * - 'browser': no. The entry holds nothing personal, only for example the width of a column or an id.
 * - 'visitor': no. The entry belongs to a visitor, who needs it after signing in.
 * - 'person': when another user signs in. The entry belongs to one user, such as a text, an order or a setting.
 * - 'unsent': as 'person', and also when the user signs out.
 */
type Owner = 'browser' | 'visitor' | 'person' | 'unsent';

const KEYS = {
  CONTENT_WIDTH: ['default_width', 'browser'],
  IS_NEWS_SHOWN: ['hide_news', 'browser'], // despite the key's name, true while the news is shown
  SEEN_NEWS_COUNT: ['news_quantity', 'browser'],
  APP_TYPE: ['appType', 'browser'],
  IS_TELEGRAM_TAB: ['is_telegram_tab', 'browser'],
  LOGIN_FROM: ['loginFrom', 'browser'],
  ANONYMOUS_ID: ['anonymous_id', 'browser'], // a cookie
  OPEN_FOLDERS: ['is_open_folders', 'person'],

  CHAT_INPUT_DRAFT: ['chatInputDraft', 'person'], // followed by the id of the browser tab and the composer's name
  EDIT_CHAT_INPUT_DRAFT: ['edit_chat_input_draft', 'unsent'],
  CHAT_IN_CREATION: ['chat_in_creation', 'person'], // in session storage: chats that the service is creating
  CHATS_IN_DELETION: ['chats_in_deletion', 'browser'], // in session storage
  UNCONFIRMED_FIELD_PREFIX: ['unsure_field_', 'browser'], // in session storage: a chat's field that may not be saved
  UNSAVED_ASSISTANT: ['unsaved_assistant', 'unsent'], // in session storage
  UNSAVED_PROMPT: ['unsaved_prompt', 'unsent'], // in session storage: the text of a prompt that isn't saved yet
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
  UNFINISHED_FILM_PREFIX: ['unfinished_film_', 'person'], // followed by the order's id
  UNFINISHED_PICTURE_PREFIX: ['unfinished_picture_', 'person'], // followed by the request's id
  CLAIMED_MEDIA_PREFIX: ['claimed_media_', 'browser'], // followed by kind and id of a picture or film of a known order
  BROWSER_TAB_END_PREFIX: ['window_end_', 'browser'], // followed by a browser tab's id: when it was closed or reloaded
  BROWSER_TAB_ID: ['window_id', 'browser'], // in session storage: the tab's id, and when it was closed or reloaded

  UNFINISHED_PAYMENT: ['unfinished_payment', 'person'], // with "_KIND_PRICE" added: an unverified payment

  VIDEO_HAND_OVER_PREFIX: ['pending_video_gen_', 'unsent'], // photo, its name, model and text that go to the film tab

  FREE_CHAT_MESSAGES: ['free-chat-messages', 'unsent'],
  FREE_CHAT_WORDS: ['free-chat-words', 'unsent'], // in session storage: a visitor's drafts, kept through the sign-in
  FREE_IMAGE_GENERATIONS: ['free_image_generations', 'browser'],

  // Notices that open by themselves: whether they may still open, or have already been shown
  IS_INSTALL_NOTICE_OFF: ['showInstruction', 'browser'], // despite the key's name, true when switched off
  IS_TELEGRAM_OFFER_SHOWN: ['is_show_offer_telegram_connect', 'browser'],
  IS_ADD_USERS_NOTICE_SHOWN: ['is_show_add_users_notify', 'browser'],
  IS_PRICE_LIST_OFFERED: ['is_show_price', 'browser'],
  IS_ONBOARDING_OFFERED: ['is_show_onboarding', 'browser'],
  FREE_LIMIT_NOTICE_PREFIX: ['user_limit_modal_shown_', 'browser'], // followed by the user's id

  PAGE_OWNER: ['page_owner', 'browser'], // the id of the user that the stored entries belong to
  IS_SIGNED_OUT: ['is_signed_out', 'browser'], // set when that user signs out, deleted at the next sign-in
  GIFT_CODE: ['GIFT_PROMOCODE', 'browser'], // a key of `nativeBridge().preferences`
  ARRIVED_GIFT_CODE: ['GIFT_PROMOCODE_arrived', 'visitor'], // also a preference: a code that belongs to no user yet
  SIGN_UP: ['sign_up', 'visitor'], // in session storage: the step of the sign-up, and the e-mail address
  EMAIL_IN_CHANGE: ['email_in_change', 'person'], // in session storage: the new address, to which a code was sent
  CHOSEN_PLAN: ['chosen_plan', 'visitor'], // in session storage, because a sign-in at another site unloads the page
  VK_STATE: ['vk_state', 'visitor'], // the `state` of a sign-in that goes on at VK

  /** Not the key of an entry, but the event on `window` that tells components about a newly stored value. */
  CHANGE_EVENT: ['local_storage_event', 'browser'],
} as const satisfies Record<string, readonly [key: string, owner: Owner]>;

type Keys = typeof KEYS;

/** The keys of the entries that the browser stores. For example, `storageKeys.PAGE_OWNER` is 'page_owner'. */
export const storageKeys = Object.fromEntries(Object.entries(KEYS).map(([name, [key]]) => [name, key])) as {
  readonly [Name in keyof Keys]: Keys[Name][0];
};

const keysOwnedBy = (...owners: Owner[]): string[] =>
  Object.values(KEYS).flatMap(([key, owner]) => (owners.includes(owner) ? key : []));

/**
 * Entries whose keys begin with one of these are deleted when another user signs in. In browsers, 'preference:token'
 * holds a copy of the session's token.
 */
export const PERSONAL_KEY_PREFIXES: readonly string[] = [...keysOwnedBy('person', 'unsent'), 'preference:token'];

/**
 * Entries whose keys begin with one of these are deleted when the user signs out. Chat drafts and the orders for
 * pictures and films aren't among them, because their entries may also contain what was sent. `forgetUnsentWork`
 * deletes only the unsent parts.
 */
export const UNSENT_KEY_PREFIXES: readonly string[] = keysOwnedBy('unsent');
