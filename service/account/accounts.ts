// The routes for signing up, signing in and out, and changing the e-mail and the password.
import { type Context, Hono } from 'hono';
import { z } from 'zod';
import { ServiceFailure } from '../failure';
import { emailField, newPasswordField, originOf, readBody } from '../request';
import { type Account, createAccount, findByEmail, type ServiceEnv, type ServiceState } from '../state';
import { type Confirmation, checkCode } from './confirmation';
import { createOneTimeTokens } from './oneTimeTokens';
import { hashPassword, isCorrectPassword } from './password';
import { creditReferral } from './referrals';
import { endOtherSessions, endSession, requireSession, startSession } from './sessions';

/**
 * The campaign source has to wait here with the hash, because the account, and with it the
 * referral, is only created once the code has been confirmed.
 */
interface Registration extends Confirmation {
  utmSource: string;
}

/**
 * Sign-in takes any string as the password and leaves the decision to the comparison with the
 * stored hash. Only a new password must pass `newPasswordField`.
 */
const credentials = z.object({ email: emailField, password: z.string() });
const newCredentials = z.object({ email: emailField, password: newPasswordField });
const codeBody = z.object({ email: emailField, token: z.string() });

/** Returns the routes for sign-up, sign-in and sign-out, and for a new e-mail address or password. */
export function accountRoutes(state: ServiceState) {
  const { confirmationCode, deliverEmail } = state.options;
  const signedIn = requireSession(state);
  // Sign-ups that wait for their code, by e-mail address. They live in memory only. A second
  // request for the same address replaces the first one, including its password and its count of
  // wrong codes.
  const registrations = new Map<string, Registration>();
  // The key is the account, so each account has at most one pending change, and a request for
  // another address replaces it.
  const emailChanges = new Map<Account, Confirmation>();
  const restoreLinks = createOneTimeTokens<Account>();
  const routes = new Hono<ServiceEnv>();

  // Runs when a code is requested and again when it is confirmed, because another account may have
  // taken the address in between.
  function refuseTakenEmail(email: string) {
    if (findByEmail(state, email)) throw new ServiceFailure(409, 'email_taken');
  }

  // Keeps the hash rather than the password while the code is pending. The caller must store the
  // returned object itself, because `checkCode` counts the wrong codes in it.
  async function sendCode(email: string, password: string): Promise<Confirmation> {
    deliverEmail(`Confirmation code for ${email}: ${confirmationCode}`);
    return { email, passwordHash: await hashPassword(password), code: confirmationCode, wrongCodes: 0 };
  }

  routes.post('/register', async (c) => {
    const body = await readBody(c, newCredentials.extend({ utmSource: z.string().default('') }));
    refuseTakenEmail(body.email);
    registrations.set(body.email, { ...(await sendCode(body.email, body.password)), utmSource: body.utmSource });
    return c.json({});
  });

  routes.post('/register/verify', async (c) => {
    const { email, token } = await readBody(c, codeBody);
    const registration = registrations.get(email);
    if (!registration) throw new ServiceFailure(400, 'no_code_requested');
    // Throws for a wrong code, and the registration then stays in the map for the next try. The
    // first four wrong codes give status 400 and the fifth gives 429. From then on even the right
    // code gives 429, until a new request to `/register` starts again at zero.
    checkCode(registration, token);
    refuseTakenEmail(email);
    // From here on the code can't create a second account. This comes after both checks, so a
    // refused attempt doesn't lose the registration.
    registrations.delete(email);
    const account = createAccount(state, { email }, registration.passwordHash);
    creditReferral(state, account, registration.utmSource);
    return c.json({ jwtToken: startSession(c, state, account) });
  });

  routes.post('/login', async (c) => {
    const { email, password } = await readBody(c, credentials);
    const account = findByEmail(state, email);
    // An unknown address, an account without a password and a wrong password all get the same
    // answer. The hash is only compared if there is one.
    if (!account?.passwordHash || !(await isCorrectPassword(password, account.passwordHash))) {
      throw new ServiceFailure(401, 'wrong_credentials');
    }
    return c.json({ token: startSession(c, state, account) });
  });

  routes.post('/logout', (c) => {
    endSession(c, state);
    return c.json({});
  });

  routes.post('/restore', async (c) => {
    const { email } = await readBody(c, z.object({ email: emailField }));
    const account = findByEmail(state, email);
    if (!account) throw new ServiceFailure(404, 'unknown_email');
    // The token in the link stands for the account, so the route `/restore/:link` needs no session
    // and no e-mail address. It works once and for one hour.
    const link = `${originOf(c)}/api/restore/${restoreLinks.issue(account)}`;
    deliverEmail(`Link for ${email} to choose a new password: ${link}`);
    return c.json({});
  });

  routes.get('/restore/:link', (c) => {
    // `take` removes the token, so opening the link a second time ends with status 410. The link
    // itself changes no password: it signs the user in and leads to the profile, and the old
    // password stays valid until a new one is sent.
    const account = restoreLinks.take(c.req.param('link'));
    if (!account) throw new ServiceFailure(410, 'link_used');
    startSession(c, state, account);
    return c.redirect('/profile?tab=personal_data&password=true');
  });

  routes.post('/email', signedIn, async (c) => {
    const { email, password } = await readBody(c, newCredentials);
    refuseTakenEmail(email);
    emailChanges.set(c.var.account, await sendCode(email, password));
    return c.json({});
  });

  routes.post('/email/verify', signedIn, async (c) => {
    const { account } = c.var;
    const { email, token } = await readBody(c, codeBody);
    const change = emailChanges.get(account);
    // Without a pending change the left side is undefined, which never equals the address. One
    // comparison thus covers both a missing request and a code meant for another address.
    if (change?.email !== email) throw new ServiceFailure(400, 'no_code_requested');
    checkCode(change, token);
    refuseTakenEmail(email);
    emailChanges.delete(account);
    account.user.email = email;
    // The request that changes the e-mail address must contain a password, so the client sends a random one. The
    // account gets this password only if it has none yet.
    account.passwordHash ??= change.passwordHash;
    return c.json({});
  });

  // Both password routes end here. The hash is awaited first, so a failure while hashing leaves
  // the old password and the other sessions as they were.
  async function changePassword(c: Context<ServiceEnv>, password: string) {
    c.var.account.passwordHash = await hashPassword(password);
    endOtherSessions(c, state, c.var.account);
    return c.json({});
  }

  routes.post('/password', signedIn, async (c) => {
    const { email, password } = await readBody(c, newCredentials);
    // This route wants the account's present e-mail address along with the new password, whereas
    // `/password/update` takes the password alone.
    if (c.var.account.user.email !== email) throw new ServiceFailure(403, 'forbidden');
    return changePassword(c, password);
  });

  routes.post('/password/update', signedIn, async (c) => {
    const { password } = await readBody(c, z.object({ password: newPasswordField }));
    return changePassword(c, password);
  });

  return routes;
}
