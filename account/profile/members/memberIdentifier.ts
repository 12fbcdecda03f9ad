// Whom a business plan can be shared with: an e-mail address or a Telegram user name.

/** As browsers check the addresses typed into their e-mail fields. */
const EMAIL = /^[\w.!#$%&'*+/=?^`{|}~-]+@[a-z\d](?:[a-z\d-]{0,61}[a-z\d])?(?:\.[a-z\d](?:[a-z\d-]{0,61}[a-z\d])?)*$/i;
const TELEGRAM_NAME = /^@?\w{5,32}$/;

export const isEmailOrTelegram = (text: string): boolean => EMAIL.test(text) || TELEGRAM_NAME.test(text);
