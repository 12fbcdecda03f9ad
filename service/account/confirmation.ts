// Checks the code that confirms an e-mail address.
import { ServiceFailure } from '../failure';

const WRONG_CODES_ALLOWED = 5;

/** A sign-up or a change of the e-mail address that waits for its code. */
export interface Confirmation {
  email: string;
  passwordHash: string;
  code: string;
  wrongCodes: number;
}

/** Throws if the code is wrong. After five wrong codes the user must request a new one. */
export function checkCode(confirmation: Confirmation, code: string): void {
  if (confirmation.wrongCodes < WRONG_CODES_ALLOWED) {
    if (code === confirmation.code) return;
    confirmation.wrongCodes += 1;
  }
  if (confirmation.wrongCodes < WRONG_CODES_ALLOWED) throw new ServiceFailure(400, 'wrong_code');
  throw new ServiceFailure(429, 'too_many_codes', 'TooManyAttemptsError');
}
