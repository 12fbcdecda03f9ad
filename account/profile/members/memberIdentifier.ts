// Checks how the e-mail or Telegram user name of a person who is invited to a business plan is written.

/** The same rule that browsers use for e-mail fields. */
const EMAIL = /^[\w.!#$%&'*+/=?^`{|}~-]+@[a-z\d](?:[a-z\d-]{0,61}[a-z\d])?(?:\.[a-z\d](?:[a-z\d-]{0,61}[a-z\d])?)*$/i;
const TELEGRAM_NAME = /^@?\w{5,32}$/;

/** Tells whether a text is an e-mail address or a Telegram user name. */
export function isEmailOrTelegram(text: string): boolean {
  // A copied text often has a space at its end, which the user doesn't see.
  const identifier = text.trim();
  return EMAIL.test(identifier) || TELEGRAM_NAME.test(identifier);
}
