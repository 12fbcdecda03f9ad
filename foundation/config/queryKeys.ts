// Names and values of query parameters in the address.
export const CHAT_ID_PARAM = 'chat_id';
export const FOLDER_ID_PARAM = 'folder_id';
/** The current filter of the chat list, such as "assistant". Despite the name, it isn't a default. */
export const DEFAULT_FILTER_PARAM = 'default_filter';

/** Used if the address names no tab of the profile page. No tab has this name, so the tab "subscribe" opens. */
export const DEFAULT_PROFILE_TAB = '0';
/** Tells whether a Telegram account was linked to the user's account: "true" or "false". */
export const SYNC_ACCOUNTS_PARAM = 'sync-accounts';

/** The token of a session, or of a shared chat. */
export const TOKEN_PARAM = 'token';
/** The code of a gift that the user has just paid for. */
export const PROMO_CODE_PARAM = 'promocode';
/** Opens the price list. */
export const SUBSCRIBE_PARAM = 'subscribe';
/** An invitation to a business account. The parameter stays in the address during the sign-up. */
export const CONNECT_BUSINESS_PARAM = 'connectBusiness';
/** "utm_source" begins with this text if the user has opened the page to link another account to their own. */
export const SYNC_UTM_PREFIX = 'sync_';

/** The open tab of the free chat for visitors: one of the three modes below. */
export const MODE_PARAM = 'mode';
/** The model that a visitor has chosen in the free chat. */
export const MODEL_PARAM = 'model';
/** The value of `mode` for the free chat's text tab. */
export const DEMONSTRATION_MODE = 'demonstration';
/** The value of `mode` for the free chat's film tab. */
export const VIDEO_MODE = 'video';
/** The value of `mode` for the free chat's picture tab. */
export const IMAGE_MODE = 'image';
