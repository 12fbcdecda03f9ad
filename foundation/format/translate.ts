// The types of the interface texts. The code in this folder must not import `translate`, because
// foundation/shell/language.ts itself depends on this folder. So functions here get `translate` as a parameter.

/** The English texts by namespace. Every other language has the same keys. */
interface Catalogues {
  admin: typeof import('~/packages/shared/locales/en/admin.json');
  chat: typeof import('~/packages/shared/locales/en/chat.json');
  chat_models: typeof import('~/packages/shared/locales/en/chat_models.json');
  common: typeof import('~/packages/shared/locales/en/common.json');
  error_page: typeof import('~/packages/shared/locales/en/error_page.json');
  example_messages: typeof import('~/packages/shared/locales/en/example_messages.json');
  extension: typeof import('~/packages/shared/locales/en/extension.json');
  features_for_price: typeof import('~/packages/shared/locales/en/features_for_price.json');
  field: typeof import('~/packages/shared/locales/en/field.json');
  free_chat: typeof import('~/packages/shared/locales/en/free_chat.json');
  generator: typeof import('~/packages/shared/locales/en/generator.json');
  head: typeof import('~/packages/shared/locales/en/head.json');
  header: typeof import('~/packages/shared/locales/en/header.json');
  image: typeof import('~/packages/shared/locales/en/image.json');
  languages: typeof import('~/packages/shared/locales/en/languages.json');
  page_not_found: typeof import('~/packages/shared/locales/en/page_not_found.json');
  plugin: typeof import('~/packages/shared/locales/en/plugin.json');
  price_models: typeof import('~/packages/shared/locales/en/price_models.json');
  profile: typeof import('~/packages/shared/locales/en/profile.json');
  questions: typeof import('~/packages/shared/locales/en/questions.json');
  realtime: typeof import('~/packages/shared/locales/en/realtime.json');
  response_volume: typeof import('~/packages/shared/locales/en/response_volume.json');
  sign_in: typeof import('~/packages/shared/locales/en/sign_in.json');
  sign_up: typeof import('~/packages/shared/locales/en/sign_up.json');
  subscribe_possibility: typeof import('~/packages/shared/locales/en/subscribe_possibility.json');
  translator: typeof import('~/packages/shared/locales/en/translator.json');
  unsubscribe: typeof import('~/packages/shared/locales/en/unsubscribe.json');
  validation_error: typeof import('~/packages/shared/locales/en/validation_error.json');
  verify: typeof import('~/packages/shared/locales/en/verify.json');
}

/** The key of an interface text, without its namespace. */
export type KeyWithin<Namespace extends keyof Catalogues> = keyof Catalogues[Namespace] & string;

/** The key of an interface text. Only existing keys are allowed, because the user would see a mistyped one. */
export type TextKey = { [Namespace in keyof Catalogues]: `${Namespace}:${KeyWithin<Namespace>}` }[keyof Catalogues];

/**
 * Accepts any text from the service as a key. The service sends keys of our questions, categories and options, or texts
 * of its own. A text that isn't in the catalogues is shown unchanged.
 */
export const textKeyFromService = (key: string) => key as TextKey;

/** A function that returns the interface text for a key, in the user's language. */
export type Translate = (key: TextKey, values?: Record<string, string | number>) => string;
