// Whom a business plan can be shared with: an e-mail address or a Telegram user name.

/** As browsers check the addresses typed into their e-mail fields. */
const EMAIL = /^[\w.!#$%&'*+/=?^`{|}~-]+@[a-z\d](?:[a-z\d-]{0,61}[a-z\d])?(?:\.[a-z\d](?:[a-z\d-]{0,61}[a-z\d])?)*$/i;
const TELEGRAM_NAME = /^@?\w{5,32}$/;

export function isEmailOrTelegram(text: string): boolean {
  // What is copied from a letter often brings a blank along, which nobody sees.
  const identifier = text.trim();
  return EMAIL.test(identifier) || TELEGRAM_NAME.test(identifier);
}
