// Declares the build settings, so that a misspelt name is a type error.
interface ViteTypeOptions {
  /**
   * Only the presence of this key counts, not its type: Vite then drops the index signature that
   * would let any other name pass as `any`.
   */
  strictImportMetaEnv: unknown;
}

/**
 * Without an import or export here, this merges with Vite's own global interface. Adding one would
 * turn it into a local type that nothing uses. Each setting is optional, so callers must handle
 * undefined.
 */
interface ImportMetaEnv {
  readonly VITE_SITE_URL?: string;
  readonly VITE_INTERNATIONAL_SITE_URL?: string;
  readonly VITE_DOMESTIC_SITE_URL?: string;
  /**
   * Settings arrive as text, so "false" is truthy: compare the text instead of testing the value.
   */
  readonly VITE_IS_INTERNATIONAL?: string;
  readonly VITE_SUPPORT_EMAIL?: string;
  readonly VITE_PRIVACY_POLICY_URL?: string;
  readonly VITE_SUBSCRIPTION_TERMS_URL?: string;
  readonly VITE_TERMS_OF_SERVICE_URL?: string;
  readonly VITE_ASSISTANT_GUIDE_URL?: string;
  readonly VITE_EXTENSION_STORE_URL?: string;
  readonly VITE_SHARE_BASE_URL?: string;
  readonly VITE_SHOWCASE_URL?: string;
  readonly VITE_STORAGE_URL?: string;
  readonly VITE_SBP_LOGO_URL?: string;
  readonly VITE_TELEGRAM_BOT_USERNAME?: string;
  readonly VITE_TELEGRAM_BOT_URL?: string;
  readonly VITE_VK_COMMUNITY_URL?: string;
  readonly VITE_INTEGRATIONS_USER_ID?: string;
  readonly VITE_GOOGLE_CLIENT_ID?: string;
  readonly VITE_GOOGLE_IOS_CLIENT_ID?: string;
  readonly VITE_GOOGLE_APP_ID?: string;
  readonly VITE_GOOGLE_DEVELOPER_KEY?: string;
  readonly VITE_VK_APP_ID?: string;
  readonly VITE_ANALYTICS_KEY?: string;
  readonly VITE_ANALYTICS_HOST?: string;
  readonly VITE_METRIKA_COUNTER_ID?: string;
  readonly VITE_INSTALL_VIDEO_IOS_RU?: string;
  readonly VITE_INSTALL_VIDEO_IOS_EN?: string;
  readonly VITE_INSTALL_VIDEO_ANDROID_RU?: string;
  readonly VITE_INSTALL_VIDEO_ANDROID_EN?: string;
  readonly VITE_APP_VERSION_NAME?: string;
  readonly VITE_APP_BUILD_NUMBER?: string;
  readonly VITE_APP_ENVIRONMENT?: string;
}
