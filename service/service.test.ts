/*
 * Tests the service from the outside, by sending requests to an app in the same process and
 * checking the responses. Each test builds its own service, so accounts, payments and rules don't
 * leak from one test to another. `visit` plays one browser, and tests that need two users give two
 * visitors the same app. Tests that need a prepared account or a forced failure turn on the
 * `control` option, which adds the routes under `/control`. Within a test the order of calls
 * matters, because later steps rely on the session and data that earlier ones left behind.
 */
import { describe, expect, it } from 'vitest';
import { createService } from './app';
import type { ServiceOptions } from './state';

type Json = Record<string, unknown>;

/** A browser in small: it keeps the session cookie between its calls. */
function visit(app = createService({ deliverEmail: () => {} })) {
  let cookie = '';
  async function call(method: string, path: string, body?: unknown, headers: Record<string, string> = {}) {
    // A form gets no content type here, because the runtime must write that header itself, with
    // the boundary that separates the form's parts.
    const isForm = body instanceof FormData;
    const response = await app.request(path, {
      method,
      headers: { cookie, ...(!isForm && { 'content-type': 'application/json' }), ...headers },
      body: isForm ? body : JSON.stringify(body),
    });
    // Only the first cookie of a response is kept, and only its name and value, without the
    // attributes after the first semicolon. A response without cookies leaves the present session
    // as it is.
    const [session] = response.headers.getSetCookie();
    if (session) cookie = session.split(';')[0] ?? '';
    return response;
  }
  return {
    call,
    // Returns the parsed body and drops the status, so tests that check a status use `call`
    // instead.
    get: async (path: string, language = 'en') =>
      (await call('GET', path, undefined, { 'accept-language': language })).json(),
    post: (path: string, body: unknown) => call('POST', path, body),
  };
}

const options = (changes: Partial<ServiceOptions> = {}) => ({ deliverLetter: () => {}, ...changes });
/**
 * The capital letter in the address is deliberate test data: the account must come back with the
 * address in lower case.
 */
const newcomer = { email: 'New@example.org', password: 'correct horse', isAdvertisingAccepted: true };

describe('signing up', () => {
  it('starts a session for the new account, and signing out ends it', async () => {
    const visitor = visit();
    expect((await visitor.call('GET', '/api/user')).status).toBe(401);
    await visitor.post('/api/register', newcomer);
    const verified = await visitor.post('/api/register/verify', { email: newcomer.email, token: '123456' });
    // The token must be 43 characters from the URL-safe alphabet, and the lookahead fails the test
    // if the cookie has the HttpOnly attribute.
    expect(verified.headers.get('set-cookie')).toMatch(/^token=[\w-]{43};(?!.*httponly).*path=\/; samesite=lax/i);
    const user = await visitor.get('/api/user');
    expect(user).toMatchObject({ email: 'new@example.org', freeRequestsLimit: 450 });
    // A new account has no plan, so the free limit of 450 applies.
    expect(user).not.toHaveProperty('subscription');

    // The address is taken only now that it has been verified. The next test registers an
    // unverified address twice without this error.
    const again = await visitor.post('/api/register', newcomer);
    expect([again.status, await again.json()]).toMatchObject([409, { type: 'email_taken' }]);

    await visitor.post('/api/logout', undefined);
    expect((await visitor.call('GET', '/api/user')).status).toBe(401);
    expect((await visitor.post('/api/login', { ...newcomer, password: 'wrong horse' })).status).toBe(401);
    expect(await (await visitor.post('/api/login', newcomer)).json()).toEqual({ token: expect.any(String) });
    // `visit` ignores the token in the login's body, so this succeeds only if the login also set
    // the cookie.
    expect((await visitor.call('GET', '/api/user')).status).toBe(200);
  });

  it('locks the code after five wrong ones, until a new one is requested', async () => {
    const visitor = visit();
    const verify = async (token: string) => {
      const response = await visitor.post('/api/register/verify', { email: newcomer.email, token });
      return ((await response.json()) as Json).type;
    };
    await visitor.post('/api/register', newcomer);
    const types = [];
    for (const code of ['1', '2', '3', '4', '5']) types.push(await verify(code));
    // The fifth wrong code already gets the lock error, not `wrong_code`.
    expect(types).toEqual([...Array(4).fill('wrong_code'), 'TooManyAttemptsError']);
    // The right code is refused too, which proves that the lock doesn't depend on what is entered.
    expect(await verify('123456')).toBe('TooManyAttemptsError');
    await visitor.post('/api/register', newcomer);
    // A successful response has no `type`, so undefined means that the new request has lifted the
    // lock.
    expect(await verify('123456')).toBeUndefined();
  });
});

describe('the user record', () => {
  async function signedIn() {
    const visitor = visit();
    await visitor.post('/api/login', { email: 'demo@tavrin.example', password: 'tavrin-demo' });
    return visitor;
  }

  it('keeps fields that a change does not contain, and fields that the user cannot change', async () => {
    const visitor = await signedIn();
    const before = await visitor.get('/api/user');
    // Sends one field that the user can change and one that they can't. The request count must be
    // ignored, so it is missing from the expected changes below.
    await visitor.post('/api/user/update', { settings: { codeBlockStyle: 'dark' }, extraRequestsCount: 99_999 });
    await visitor.post('/api/user/update', { currentChatModelWeb: 'gpt-5.2' });
    // Compares the whole record, so the test also fails if the partial `settings` object replaces
    // the stored settings instead of being merged into them.
    expect(await visitor.get('/api/user')).toEqual({
      ...before,
      currentChatModelWeb: 'gpt-5.2',
      settings: { ...before.settings, codeBlockStyle: 'dark' },
    });
    expect((await visitor.post('/api/user/update', { currentChatModelWeb: 'no-such-model' })).status).toBe(400);
  });

  it('serves the uploaded avatar, and refuses files that could run scripts', async () => {
    const visitor = await signedIn();
    // Every upload has the same file name and the type `image/png`, so only the content can make
    // the service accept one and refuse the other.
    const upload = (content: string | Uint8Array<ArrayBuffer>) => {
      const form = new FormData();
      form.set('avatar', new File([content], 'me.png', { type: 'image/png' }));
      return visitor.post('/api/avatar', form);
    };
    const picture = Buffer.from('iVBORw0KGgoAAAANSUhEUg==', 'base64');
    expect((await upload(new Uint8Array(picture))).status).toBe(200);
    // The `avatar` field of the user record is the path from which the picture is served.
    const served = await visitor.call('GET', (await visitor.get('/api/user')).avatar);
    expect(Buffer.from(await served.arrayBuffer())).toEqual(picture);
    expect((await upload('<svg onload="alert(1)"/>')).status).toBe(415);
  });

  it('shares a business plan with a member and counts within the given limit', async () => {
    // Both visitors must use the same app to see each other's accounts. Each keeps its own cookie,
    // so they stay signed in separately.
    const app = createService(options({ control: true }));
    const [owner, member] = [visit(app), visit(app)];
    // Creating a user this way also signs the visitor in, so no login follows.
    const create = async (visitor: typeof owner, body: Json) =>
      (await (await visitor.post('/control/users', body)).json()).user;
    const { id: ownerId } = await create(owner, { subscription: { type: 'business' } });
    const { id, email } = await create(member, {});
    // An account without a business plan of its own can't connect anyone.
    expect((await member.post('/api/user/connect-user', { identifier: email })).status).toBe(403);
    await owner.post('/api/user/connect-user', { identifier: email });
    await owner.post('/api/user/business-limit', { userId: id, limitAnswersCount: 70 });
    // The member sees the owner's subscription, with the owner's id, but with the limit of 70 in
    // place of the plan's 20,000 requests.
    expect((await member.get('/api/user')).subscription).toMatchObject({
      type: 'business',
      isDependentUser: true,
      userId: ownerId,
      leftAnswersCount: 70,
    });
    await member.call('GET', '/api/user/leave-user');
    expect(await member.get('/api/user')).not.toHaveProperty('subscription');
  });
});

describe('payments', () => {
  it('sells a plan only once on the payment page, at the price of the draft', async () => {
    const visitor = visit(createService(options({ control: true })));
    await visitor.post('/control/users', {});
    const draft = await (
      await visitor.post('/api/payment/subscription/init', {
        email: 'a@example.org',
        subscriptionType: 'premium',
        subscriptionPeriodType: 'yearly',
        purchaseType: 'NEW',
        paymentType: 'TINKOFF_BANK_CARD',
        purpose: 'SUBSCRIPTION',
      })
    ).json();
    // Premium costs 990 a month, and the yearly factor 0.8 makes that 792, so twelve months cost
    // 9504.
    expect(draft).toMatchObject({ price: 792 * 12, currency: 'RUB', limitMessagesCount: 2500 });
    const { paymentDraftId } = draft;
    const promo = await visitor.post('/api/payment/subscription/promocode', { paymentDraftId, promocode: 'tavrin10' });
    // The code is sent in lower case and must still be found. Ten percent off 9504 is 8553.6,
    // rounded to 8554.
    expect(await promo.json()).toEqual({ newPrice: 8554, discountPercent: 10 });
    const answer = await visitor.post('/api/payment/subscription/complete', { paymentDraftId, payload: 'new_card' });
    const page = await answer.text();
    // Completing with a new card only returns the page's address, so the account must not have the
    // plan yet.
    expect(await visitor.get('/api/user')).not.toHaveProperty('subscription');
    expect((await visitor.post(page, undefined)).status).toBe(303);
    expect((await visitor.get('/api/user')).subscription).toMatchObject({ type: 'premium', daysActive: 365 });
    // The payment is already settled, so submitting the page again finds no unpaid payment.
    expect((await visitor.post(page, undefined)).status).toBe(404);
  });
});

describe('model lists', () => {
  const lists = [
    ['/api/models/v2', 'models'],
    ['/api/models-image', 'modelsImage'],
    ['/api/models-video', 'modelsVideo'],
    ['/api/models-assistant', 'assistantModels'],
    ['/api/models-realtime', 'realtimeModels'],
  ] as const;

  it.each(lists)('%s: ids are unique, and all current models are listed', async (path, field) => {
    // The second element of each pair above is the response field that holds the two lists:
    // `actual` for the current models and `all` for the complete list.
    const { actual, all } = (await visit().get(path))[field] as Record<string, { model: string }[]>;
    const ids = all?.map(({ model }) => model);
    expect(new Set(ids).size).toBe(ids?.length);
    // Without this check, an empty list of current models would pass the comparison below.
    expect(actual?.length).toBeGreaterThan(0);
    expect(ids).toEqual(expect.arrayContaining(actual?.map(({ model }) => model) ?? []));
  });

  // Covers only the first three lists: text, image and video models.
  it.each(lists.slice(0, 3))('%s: each model has a description and two icons that exist', async (path, field) => {
    const app = createService(options());
    const { all } = (await visit(app).get(path))[field];
    for (const { description, icon } of all) {
      // The space requires a description of more than one word.
      expect(description).toMatch(/ /);
      for (const address of Object.values(icon as Json)) {
        expect((await app.request(String(address))).headers.get('content-type')).toBe('image/svg+xml');
      }
    }
  });

  it('uses the language of the request', async () => {
    const [russian, german] = await Promise.all(
      ['ru', 'de'].map((language) => visit().get('/api/models-video', language)),
    );
    const priceOfSora = ({ modelsVideo }: { modelsVideo: { all: { model: string; price: unknown[] }[] } }) =>
      modelsVideo.all.find(({ model }) => model === 'sora-2')?.price[0];
    // The Russian price is compared completely, while the German one is checked only for its
    // translated duration.
    expect(priceOfSora(russian)).toEqual({ count: '170 запросов', countNumber: 170, duration: '4 секунды' });
    expect(priceOfSora(german)).toMatchObject({ duration: '4 Sekunden' });
  });
});

describe('the control interface', () => {
  it('creates a separate account for each of two simultaneous requests', async () => {
    const app = createService(options({ control: true }));
    // Each call makes a new visitor without a cookie, so the two requests share nothing but the
    // app.
    const create = async () => (await (await visit(app).post('/control/users', {})).json()).user.id;
    const [first, second] = await Promise.all([create(), create()]);
    expect(first).not.toBe(second);
  });

  it('replaces as many responses as the rule says, and records the requests', async () => {
    const visitor = visit(createService(options({ control: true })));
    await visitor.post('/control/users', { firstname: 'Ada', subscription: { type: 'zezir', leftAnswersCount: 5 } });
    await visitor.post('/control/rules', {
      path: '/api/user',
      exact: true,
      status: 503,
      body: { message: 'Busy' },
      times: 1,
    });
    // This path begins with the rule's path, but `exact` keeps the rule from matching it. The
    // request must therefore pass and must not use up the single replacement.
    expect((await visitor.get('/api/user/answers-count/v2')).leftAnswersCount).toBe(5);
    const refused = await visitor.call('GET', '/api/user');
    expect([refused.status, await refused.json()]).toEqual([503, { message: 'Busy' }]);
    // The rule applied once, so the same request now reaches the real route.
    expect(await visitor.get('/api/user')).toMatchObject({ firstname: 'Ada', subscription: { type: 'zezir' } });
    await visitor.post('/api/user/change-name', { firstnameWeb: 'Countess' });
    // The filter is only the beginning of the recorded path. The array must match in length, so no
    // other request may be listed.
    expect(await visitor.get('/control/requests?path=/api/user/change')).toMatchObject([
      { method: 'POST', path: '/api/user/change-name', body: { firstnameWeb: 'Countess' } },
    ]);
  });

  it('loses the cookies of a response that is cut off before its body', async () => {
    const visitor = visit(createService(options({ control: true })));
    const signOut = async () => (await visitor.call('POST', '/api/logout')).headers.getSetCookie().length;
    await visitor.post('/control/rules', { path: '/api/logout', cut: 0, times: 1 });
    // The array's elements are awaited in order, so the first sign-out meets the rule and loses
    // its cookie, and the second gets a normal response with one cookie.
    expect([await signOut(), await signOut()]).toEqual([0, 1]);
  });

  it('does not exist unless it is turned on', async () => {
    // The default service is created without the `control` option, so the route is unknown.
    expect((await visit().post('/control/users', {})).status).toBe(404);
  });
});
