// The settings of a build. A deployment sets them as VITE_… variables, which .env.example lists.
const env = import.meta.env;

const pageOrigin = typeof window === 'undefined' ? '' : window.location.origin;

/** The address of the service. Without VITE_SITE_URL, the pages and the service share one origin. */
const SITE_URL = env.VITE_SITE_URL || pageOrigin;
const INTERNATIONAL_SITE_URL = env.VITE_INTERNATIONAL_SITE_URL || SITE_URL;
const TELEGRAM_BOT_USERNAME = env.VITE_TELEGRAM_BOT_USERNAME || '';
const TELEGRAM_URL = TELEGRAM_BOT_USERNAME && `https://t.me/${TELEGRAM_BOT_USERNAME}`;

interface AppConfig {
  readonly API_BASE_URL: string;
  readonly SITE_URL: string;
  readonly DEFAULT_LANGUAGE: string;
  /** Chooses the market: euros and international cards when true, roubles and domestic services when false. */
  readonly IS_INTERNATIONAL: boolean;
  readonly APP_DISPLAY_NAME: string;

  readonly PRIVACY_POLICY_URL: string;
  /** The terms of a purchase on the international market. */
  readonly TERMS_OF_SERVICE_URL: string;
  /** The terms of a purchase on the domestic market. */
  readonly SUBSCRIPTION_TERMS_URL: string;
  /**
   * The e-mail address of our support. Empty unless set, like the other optional addresses below. Links to an empty
   * address are hidden.
   */
  readonly SUPPORT_EMAIL: string;
  readonly ASSISTANT_GUIDE_URL: string;
  readonly EXTENSION_STORE_URL: string;
  /** The address of the site that shows shared chats. Links to shared chats begin with this address. */
  readonly SHARE_BASE_URL: string;
  /** The folder with the pictures and clips that show what each model and each style can do. */
  readonly SHOWCASE_URL: string;
  /** The folder with the service's static files, such as samples of voices. */
  readonly STORAGE_URL: string;
  /** The logo beside payments through the Faster Payments System. */
  readonly SBP_LOGO_URL: string;

  readonly TELEGRAM_BOT_USERNAME: string;
  readonly TELEGRAM_BOT_URL: string;
  /** The bot that confirms who a Telegram user is. If empty, the sign-in with Telegram is hidden. */
  readonly TELEGRAM_LOGIN_BOT: string;
  readonly VK_COMMUNITY_URL: string;

  /**
   * In these interface languages, the phone app loads its news from the domestic site. In all others, it uses the
   * international site.
   */
  readonly CIS_LANGUAGES: readonly string[];
  readonly NEWS_SITE_URL_DOMESTIC: string;
  readonly NEWS_SITE_URL_INTERNATIONAL: string;

  /** The id of the only user who can connect cloud drives, such as Google Drive. 0 means nobody. */
  readonly INTEGRATIONS_USER_ID: number;
  /**
   * For Google's sign-in prompt in browsers, the Google sign-in in the phone app, and the Drive picker. If this or
   * another id or key below is empty, the features that need it aren't available.
   */
  readonly GOOGLE_CLIENT_ID: string;
  readonly GOOGLE_IOS_CLIENT_ID: string;
  readonly GOOGLE_APP_ID: string;
  readonly GOOGLE_DEVELOPER_KEY: string;
  readonly VK_APP_ID: string;

  readonly ANALYTICS_KEY: string;
  readonly ANALYTICS_HOST: string;
  readonly METRIKA_COUNTER_ID: string;

  /** Videos that show how to install the application on a phone. If an address is empty, there is no video. */
  readonly INSTALL_VIDEO_IOS_RU: string;
  readonly INSTALL_VIDEO_IOS_EN: string;
  readonly INSTALL_VIDEO_ANDROID_RU: string;
  readonly INSTALL_VIDEO_ANDROID_EN: string;

  /** The three parts of the phone app's version label. */
  readonly APP_VERSION_NAME: string;
  readonly APP_BUILD_NUMBER: string;
  readonly APP_ENVIRONMENT: string;
}

/** The settings of this build, such as the service's address and the default language. */
export const appConfig: AppConfig = {
  API_BASE_URL: `${SITE_URL}/api`,
  SITE_URL,
  DEFAULT_LANGUAGE: 'ru',
  IS_INTERNATIONAL: env.VITE_IS_INTERNATIONAL === 'true',
  APP_DISPLAY_NAME: 'Tavrin Bot',

  PRIVACY_POLICY_URL: env.VITE_PRIVACY_POLICY_URL || `${SITE_URL}/docs/privacy.pdf`,
  TERMS_OF_SERVICE_URL: env.VITE_TERMS_OF_SERVICE_URL || `${INTERNATIONAL_SITE_URL}/docs/terms_en.pdf`,
  SUBSCRIPTION_TERMS_URL: env.VITE_SUBSCRIPTION_TERMS_URL || `${SITE_URL}/docs/subscription.pdf`,
  SUPPORT_EMAIL: env.VITE_SUPPORT_EMAIL || '',
  ASSISTANT_GUIDE_URL: env.VITE_ASSISTANT_GUIDE_URL || `${SITE_URL}/guides/telegram-assistant/`,
  EXTENSION_STORE_URL: env.VITE_EXTENSION_STORE_URL || '',
  SHARE_BASE_URL: env.VITE_SHARE_BASE_URL || SITE_URL,
  SHOWCASE_URL: env.VITE_SHOWCASE_URL || `${SITE_URL}/api/showcase`,
  STORAGE_URL: env.VITE_STORAGE_URL || `${SITE_URL}/api/storage`,
  SBP_LOGO_URL: env.VITE_SBP_LOGO_URL || '/sbp.svg',

  TELEGRAM_BOT_USERNAME,
  TELEGRAM_BOT_URL: env.VITE_TELEGRAM_BOT_URL || TELEGRAM_URL,
  TELEGRAM_LOGIN_BOT: env.VITE_TELEGRAM_BOT_URL ? '' : TELEGRAM_BOT_USERNAME,
  VK_COMMUNITY_URL: env.VITE_VK_COMMUNITY_URL || '',

  CIS_LANGUAGES: ['ru', 'be', 'kk', 'tg', 'uk', 'uz', 'az', 'ky'],
  NEWS_SITE_URL_DOMESTIC: env.VITE_DOMESTIC_SITE_URL || SITE_URL,
  NEWS_SITE_URL_INTERNATIONAL: INTERNATIONAL_SITE_URL,

  INTEGRATIONS_USER_ID: Number(env.VITE_INTEGRATIONS_USER_ID || 0),
  GOOGLE_CLIENT_ID: env.VITE_GOOGLE_CLIENT_ID || '',
  GOOGLE_IOS_CLIENT_ID: env.VITE_GOOGLE_IOS_CLIENT_ID || '',
  GOOGLE_APP_ID: env.VITE_GOOGLE_APP_ID || '',
  GOOGLE_DEVELOPER_KEY: env.VITE_GOOGLE_DEVELOPER_KEY || '',
  VK_APP_ID: env.VITE_VK_APP_ID || '',

  ANALYTICS_KEY: env.VITE_ANALYTICS_KEY || '',
  ANALYTICS_HOST: env.VITE_ANALYTICS_HOST || '',
  METRIKA_COUNTER_ID: env.VITE_METRIKA_COUNTER_ID || '',

  INSTALL_VIDEO_IOS_RU: env.VITE_INSTALL_VIDEO_IOS_RU || '',
  INSTALL_VIDEO_IOS_EN: env.VITE_INSTALL_VIDEO_IOS_EN || '',
  INSTALL_VIDEO_ANDROID_RU: env.VITE_INSTALL_VIDEO_ANDROID_RU || '',
  INSTALL_VIDEO_ANDROID_EN: env.VITE_INSTALL_VIDEO_ANDROID_EN || '',

  APP_VERSION_NAME: env.VITE_APP_VERSION_NAME || '1.1.0',
  APP_BUILD_NUMBER: env.VITE_APP_BUILD_NUMBER || '172',
  APP_ENVIRONMENT: env.VITE_APP_ENVIRONMENT || 'PRODUCTION',
};
