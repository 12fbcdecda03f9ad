// The error responses of the service, with a message in the language of the request.
import type { Context } from 'hono';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import { languageOf } from './language';

/**
 * Turns failure codes into JSON error responses in English or Russian. A route throws a
 * `ServiceFailure` with a status and a code from this table, and `createFailureResponse` looks up
 * the text for the language of the request and sends it with that status. The table is the one
 * source of codes: the type and the runtime check are both derived from its keys. Each pair must
 * hold English first and Russian second, because the lookup goes by position. Limits inside the
 * texts, such as 8 to 32 characters, are plain words, so a changed limit has to be changed here in
 * both languages too.
 */
const MESSAGES = {
  bad_request: ['The request is incomplete or malformed.', 'Запрос неполный или составлен неверно.'],
  not_found: ['There is nothing at this address.', 'По этому адресу ничего нет.'],
  internal: ['The service failed. Try again in a minute.', 'Сбой на стороне сервиса. Попробуйте через минуту.'],
  signed_out: ['Sign in to continue.', 'Войдите, чтобы продолжить.'],
  forbidden: ['This account may not do that.', 'У этого аккаунта нет на это прав.'],
  unknown_user: ['This account no longer exists.', 'Такого аккаунта больше нет.'],
  invalid_email: ['This does not look like an e-mail address.', 'Это не похоже на адрес электронной почты.'],
  password_length: ['A password has 8 to 32 characters.', 'В пароле должно быть от 8 до 32 символов.'],
  wrong_credentials: ['The e-mail or the password is wrong.', 'Неверная почта или пароль.'],
  email_taken: [
    'An account with this e-mail already exists. Sign in instead.',
    'Аккаунт с этой почтой уже есть. Войдите в него.',
  ],
  unknown_email: ['There is no account with this e-mail.', 'Аккаунта с этой почтой нет.'],
  no_code_requested: ['Ask for a new code first.', 'Сначала запросите новый код.'],
  wrong_code: [
    'The code is wrong. Check the letter and try again.',
    'Код неверный. Проверьте письмо и попробуйте снова.',
  ],
  too_many_codes: ['Too many wrong codes. Ask for a new one.', 'Слишком много неверных кодов. Запросите новый.'],
  sign_in_expired: ['The sign-in took too long. Start it again.', 'Вход занял слишком много времени. Начните заново.'],
  link_used: ['This link has expired or was already used.', 'Ссылка устарела или уже использована.'],
  last_way_in: [
    'Link an e-mail first: otherwise there would be no way to sign in.',
    'Сначала привяжите почту: иначе войти будет нечем.',
  ],
  not_a_picture: ['Send a PNG, JPEG, WebP or GIF picture.', 'Пришлите картинку PNG, JPEG, WebP или GIF.'],
  not_a_recording: ['Send a WAV recording.', 'Пришлите запись в формате WAV.'],
  unknown_call: ['This call has ended. Start a new one.', 'Этот разговор закончен. Начните новый.'],
  file_too_big: ['The file is too big.', 'Файл слишком большой.'],
  unreadable_file: [
    'No text could be read from this file. Send it as plain text.',
    'Не удалось прочитать текст из файла. Пришлите его обычным текстом.',
  ],
  picture_needed: ['This model needs a picture to begin with.', 'Этой модели нужна начальная картинка.'],
  unknown_model: ['There is no such model.', 'Такой модели нет.'],
  no_plan: ['This needs a plan.', 'Для этого нужна подписка.'],
  not_lower_plan: ['Choose a plan below the current one.', 'Выберите тариф ниже текущего.'],
  not_higher_plan: ['Choose a plan above the current one.', 'Выберите тариф выше текущего.'],
  not_business: ['Only the owner of a business plan can do this.', 'Это доступно только владельцу бизнес-тарифа.'],
  already_member: [
    'This user already belongs to a business account.',
    'Этот пользователь уже состоит в бизнес-аккаунте.',
  ],
  team_full: ['All 30 places of the business plan are taken.', 'Все 30 мест бизнес-тарифа заняты.'],
  unknown_telegram: [
    'No account is linked to this Telegram name. Invite by e-mail.',
    'К этому имени в Telegram не привязан аккаунт. Пригласите по почте.',
  ],
  payment_unknown: ['This payment was not found. Start again.', 'Платёж не найден. Начните заново.'],
  promo_unknown: ['There is no such promo code.', 'Такого промокода нет.'],
  promo_used: ['A promo code is already applied.', 'Промокод уже применён.'],
  gift_unknown: ['This gift code is wrong or already used.', 'Подарочный код неверный или уже использован.'],
  no_telegram: ['Link your Telegram account first.', 'Сначала привяжите Telegram.'],
  drive_not_connected: ['Connect the drive in your profile first.', 'Сначала подключите диск в профиле.'],
  unknown_chat: ['There is no such chat.', 'Такого чата нет.'],
  unknown_message: ['There is no such message.', 'Такого сообщения нет.'],
  unknown_folder: ['There is no such folder.', 'Такой папки нет.'],
  unknown_prompt: ['There is no such prompt.', 'Такого промпта нет.'],
  unknown_assistant: ['There is no such assistant.', 'Такого ассистента нет.'],
  unknown_source: ['This document or page is no longer there.', 'Этого документа или страницы больше нет.'],
  assistant_fields: ['An assistant needs a name and instructions.', 'Ассистенту нужны название и инструкция.'],
  bot_token: ['Telegram does not know this bot token.', 'Telegram не знает такого токена бота.'],
  bad_address: ['This is not the address of a web page.', 'Это не адрес веб-страницы.'],
  unknown_job: ['This answer is no longer being prepared.', 'Этот ответ больше не готовится.'],
  unknown_code: ['This answer holds no such program.', 'В этом ответе нет такой программы.'],
  prompt_length: ['A prompt has 1 to 4000 characters.', 'В промпте должно быть от 1 до 4000 символов.'],
  unknown_picture: ['This picture no longer exists.', 'Такой картинки больше нет.'],
  picture_refused: [
    'The model does not draw this. Describe something else.',
    'Модель такое не рисует. Опишите что-нибудь другое.',
  ],
  empty_message: ['The message is empty.', 'Сообщение пустое.'],
  long_message: [
    'The message is too long for your plan. Shorten it or choose a higher plan.',
    'Сообщение слишком длинное для вашего тарифа. Сократите его или выберите тариф выше.',
  ],
  model_not_in_plan: [
    'This model is not part of your plan. Choose another model or a higher plan.',
    'Эта модель не входит в ваш тариф. Выберите другую модель или тариф выше.',
  ],
  free_requests_used: [
    'Your free requests are used up. Choose a plan to go on.',
    'Бесплатные запросы закончились. Выберите тариф, чтобы продолжить.',
  ],
  plan_requests_used: [
    'The requests of your plan are used up. Buy extra requests or choose a higher plan.',
    'Запросы вашего тарифа закончились. Купите дополнительные или выберите тариф выше.',
  ],
  member_requests_used: [
    'The requests that your company gives you are not enough for this. Ask for more there.',
    'Запросов, которые даёт вам компания, для этого не хватает. Попросите добавить.',
  ],
  few_requests_left: [
    'This answer costs more requests than you have left. Choose a cheaper model or buy more requests.',
    'Этот ответ стоит больше запросов, чем у вас осталось. Выберите модель дешевле или докупите запросы.',
  ],
  assistant_tokens_used: ['The assistant has no tokens left.', 'У ассистента закончились токены.'],
  free_chat_used: [
    'The free questions are used up. Sign up to go on.',
    'Бесплатные вопросы закончились. Зарегистрируйтесь, чтобы продолжить.',
  ],
} satisfies Record<string, [en: string, ru: string]>;

/**
 * The keys stay literal because the table is checked with `satisfies`. With a `Record<string,
 * ...>` annotation instead, this type would widen to `string`, and a misspelt code would compile.
 * A new entry in the table is at once a valid code, and removing one makes the places that still
 * name it fail to compile.
 */
type FailureCode = keyof typeof MESSAGES;

/** Thrown by a route to send an error response with this status and the message for this code. */
export class ServiceFailure extends Error {
  /**
   * `status` becomes the HTTP status and `code` chooses the message. `type` is needed only when
   * the client should receive another identifier than the code. For example, `new
   * ServiceFailure(409, 'drive_not_connected')` is answered with status 409 and the type
   * "drive_not_connected".
   */
  constructor(
    readonly status: ContentfulStatusCode,
    readonly code: FailureCode,
    readonly type?: string,
  ) {
    // The error's own message is the bare code, not a text for the user, because the language is
    // known only once there is a request to answer.
    super(code);
  }
}

/**
 * Narrows any string to a failure code, so that text whose origin the compiler can't check may be
 * passed to `failureMessage`. The comparison is exact: "no_plan" passes, while "No_Plan" and an
 * empty string do not.
 */
export function isFailureCode(text: string): text is FailureCode {
  // Looks at the table's own keys only. The `in` operator would also accept inherited names such
  // as "toString", and the lookup in `failureMessage` would then get a function where it expects a
  // pair of texts.
  return Object.hasOwn(MESSAGES, text);
}

/** Returns the error message for a failure code, in Russian or English. */
export function failureMessage(c: Context, code: FailureCode): string {
  // Relies on the order of the pair. The tuple labels in the table's type are only documentation,
  // so the compiler would not notice two swapped texts.
  const [en, ru] = MESSAGES[code];
  // `languageOf` returns a lower-case code of two letters, so a browser that sends
  // "ru-RU,en;q=0.5" gets "ru" and the Russian text. Any other language, such as "de", gets the
  // English one. A `lang` cookie takes precedence over the browser's header.
  return languageOf(c) === 'ru' ? ru : en;
}

/**
 * Builds the body from two parts: a message for people, which changes with the language, and a
 * type that stays the same in both languages, so that a client can tell failures apart without
 * comparing texts.
 */
export function createFailureResponse(c: Context, failure: ServiceFailure): Response {
  // The code stands in for a type that was not given. A failure with status 403 and code "no_plan"
  // gives an English reader the message "This needs a plan." and the type "no_plan". Because of
  // `??`, only a missing type is replaced, so an empty string would be sent as it is.
  return c.json({ message: failureMessage(c, failure.code), type: failure.type ?? failure.code }, failure.status);
}
