// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import type { UserRecord } from '~/foundation/api/types';
import { storageKeys } from '~/foundation/config/storageKeys';
import { HttpError } from '~/foundation/http/httpError';
import { errorResponse, fakeService } from '~/foundation/http/testing/fakeService';
import { closeDialog, openDialog } from '~/foundation/shell/dialogs';
import { refetchUser, userStore } from '~/foundation/shell/user';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import type { Goods } from './goods';
import { dismissUnverifiedPayment, syncPayments, verifyPayment } from './paymentOutcome';
import { isDialogOpen, type Payment, paymentStore, storePayment } from './paymentRecord';
import { pay } from './payments';

/**
 * The time limit for loading the account before a payment. In these tests, this time never passes, and shorter waits
 * end at once.
 */
const MAX_USER_FETCH_MS = 10_000;
// Vitest moves this call above the imports. That works because the constant is read inside
// `sleep`, not while the mock is being set up.
vi.mock('~/foundation/format/sleep', () => ({
  // A wait of exactly 10,000 ms already counts as the time limit and stays pending, while one of
  // 9,999 ms resolves at once.
  sleep: (milliseconds: number) => (milliseconds < MAX_USER_FETCH_MS ? Promise.resolve() : new Promise(() => {})),
}));
// Texts become their keys, so the tests compare toasts with keys such as
// `common:payment_successful`.
vi.mock('~/foundation/shell/language', () => ({ translate: (key: string) => key }));

/**
 * The account before a payment. Its count of 0 is what later counts, such as 250, are compared
 * with.
 */
const buyer = { id: 1, extraRequestsCount: 0 } as UserRecord;
const refusal = new HttpError(402, { message: 'The card is blocked' });
const fault = new HttpError(500, { message: 'Try again later' });
/**
 * Has the same status as `fault`. The third argument marks that no response of the service
 * arrived, so the payment's result is open instead of refused.
 */
const lost = new HttpError(500, { message: 'Failed to fetch' }, false);
const gateway = new HttpError(502, { message: 'The service does not answer.' });

// `pay` returns at once while `paymentStore` holds a payment, so one left by an earlier test would
// block the next test.
beforeEach(() => {
  userStore.setState({ user: buyer });
  toastStore.setState({ shown: [] });
  paymentStore.setState({ payment: null });
});

const payBy = (
  payload: string,
  send: () => Promise<unknown>,
  goods: Goods = { kind: 'requests' },
  isBoughtElsewhere?: () => Promise<boolean>,
) => {
  // An open dialog isn't opened again, because that would give it new props, and
  // `cancelWhenDialogCloses` would take them for a closed dialog and cancel a payment that is
  // still waiting.
  if (!isDialogOpen('extraRequests')) openDialog('extraRequests');
  return pay({
    goods,
    text: '250 requests',
    dialog: 'extraRequests',
    card: { text: '', payload },
    isBoughtElsewhere,
    send,
    failureText: 'common:unknown_error_repeat',
  });
};

/**
 * Returns a function, so the rejected promise arises when `pay` calls it, and not earlier, when
 * nobody handles it yet.
 */
const reject = (failure: HttpError) => () => Promise.reject(failure);
const messages = () => toastStore.getState().shown.map(({ title }) => title);

test('no second payment starts while one is under way', async () => {
  fakeService({ 'GET /user': buyer });
  // Does nothing until `send` is called and puts the promise's `resolve` here. From then on the
  // test decides when the service answers.
  let answer = (_: unknown) => {};
  const first = payBy('card_1', () => new Promise((resolve) => (answer = resolve)));
  const second = vi.fn(async () => ({}));
  // The first call has put its payment into `paymentStore` before its first wait, so this one ends
  // at the first check in `pay`.
  expect(await payBy('card_1', second)).toBeUndefined();
  expect(second).not.toHaveBeenCalled();
  openDialog('subscription');
  answer({});
  expect(await first).toBe('paid');
  // After the payment, the dialog for plans closes, too, because its buttons become enabled now, and the user may still
  // be clicking one.
  expect(isDialogOpen('subscription')).toBe(false);
  expect(await payBy('card_1', second)).toBe('paid');
});

test.each(['another browser tab', 'a check of the account'])(
  'a payment that waits for %s is not sent once the user has closed the dialog',
  async (cause) => {
    fakeService({ 'GET /user': buyer });
    let release = () => {};
    const wait = new Promise<void>((resolve) => (release = resolve));
    const isCheck = cause === 'a check of the account';
    // In the case of another tab, the lock is granted only after `wait`. In the other case it is
    // granted at once, and `isBoughtElsewhere` waits instead.
    const request = async (_: string, work: () => unknown) => (isCheck ? work() : wait.then(work));
    vi.stubGlobal('navigator', { locks: { request } });
    const send = vi.fn(async () => ({}));
    // The check resolves with false, so it isn't what keeps the payment from being sent. Only the
    // closed dialog can be the reason.
    const waiting = payBy('card_1', send, undefined, () => wait.then(() => false));
    // Closing cancels the payment, and opening a dialog of the same name must not revive it.
    closeDialog('extraRequests');
    openDialog('extraRequests');
    // The dialog that is open now can sell again.
    expect(paymentStore.getState().payment).toBeNull();
    release();
    expect(await waiting).toBeUndefined();
    expect(send).not.toHaveBeenCalled();
    expect(isDialogOpen('extraRequests')).toBe(true);
    expect(await payBy('card_1', send)).toBe('paid');
  },
);

test.each([
  ['sees only its code', false, 'gift', []],
  ['gets a toast if they have closed the dialog', true, undefined, ['common:payment_successful']],
])('the buyer of a gift %s', async (_, isClosed, outcome, shown) => {
  fakeService({ 'GET /user': buyer });
  const send = async () => {
    // The request is already under way and closing no longer cancels it, so the payment still
    // succeeds. But `pay` then finds the dialog closed and resolves with undefined, and a toast
    // has to tell the user.
    if (isClosed) closeDialog('extraRequests');
    return { token: 'GIFT-1' };
  };
  expect(await payBy('card_1', send, { kind: 'gift' })).toBe(outcome);
  expect(messages()).toEqual(shown);
});

interface FailedPayment {
  payload?: string;
  kind?: Goods['kind'];
  failure: HttpError;
  /** The account's bought requests after the payment. They tell the client whether it has succeeded. */
  extraRequestsCount: number;
  /**
   * The one toast that the user must see.
   */
  message: string;
  /**
   * Left out if `paymentStore` must hold no payment afterwards.
   */
  state?: Payment['state'];
}

// A 402 is believed even though the account shows 250 requests, because the account is checked
// only for a status of 500 or more, or for an unclear result. For a gift, the buyer's own count
// proves nothing. With `new_sbp`, nothing can be charged before the payment page opens, so the
// user may simply repeat the payment.
test.each<[string, FailedPayment]>([
  ['a refusal', { failure: refusal, extraRequestsCount: 250, message: 'The card is blocked' }],
  [
    'a fault after the card was charged',
    { failure: fault, extraRequestsCount: 250, message: 'common:payment_successful' },
  ],
  ['a fault before the card was charged', { failure: fault, extraRequestsCount: 0, message: 'Try again later' }],
  [
    'a lost response to a payment that succeeded',
    { failure: lost, extraRequestsCount: 250, message: 'common:payment_successful' },
  ],
  [
    'an error of the gateway, although the payment succeeded',
    { failure: gateway, extraRequestsCount: 250, message: 'common:payment_successful' },
  ],
  [
    'a lost response to a payment that cannot be verified',
    { failure: lost, extraRequestsCount: 0, message: 'common:error_payment_verification', state: 'unknown' },
  ],
  [
    'a lost response to the payment for a gift',
    {
      kind: 'gift',
      failure: lost,
      extraRequestsCount: 250,
      message: 'common:error_payment_verification',
      state: 'unknown',
    },
  ],
  [
    'a lost response that would have opened the payment page',
    { payload: 'new_sbp', failure: lost, extraRequestsCount: 0, message: 'common:error_payment_repeat' },
  ],
])(
  'the user gets the right message after %s',
  async (_, { payload = 'card_1', kind = 'requests', failure, extraRequestsCount, message, state }) => {
    vi.stubGlobal('open', () => null);
    // `userStore` still holds the count of 0, which becomes the payment's `buyer`. A count of 250
    // from the service is therefore growth and proves the payment, while 0 leaves it unproven.
    fakeService({ 'GET /user': { ...buyer, extraRequestsCount } });
    await payBy(payload, reject(failure), { kind } as Goods);
    expect(messages()).toEqual([message]);
    expect(paymentStore.getState().payment?.state).toBe(state);
  },
);

test('a user who dismisses a payment that could not be verified, and buys the same again, pays only once', async () => {
  const account = { ...buyer };
  let isReached = true;
  fakeService({ 'GET /user': () => (isReached ? account : errorResponse(503)) });
  const send = vi.fn(async () => ({}));
  // Makes a payment whose response is lost, and dismisses it if it couldn't be verified, so that
  // `pay` accepts the next one.
  const closeUnverified = async (goods: Goods) => {
    await payBy('card_1', reject(lost), goods);
    const { payment } = paymentStore.getState();
    if (payment) dismissUnverifiedPayment(payment);
  };
  const small = { kind: 'requests', price: 149 } as const;
  const large = { kind: 'requests', price: 990 } as const;
  await closeUnverified(large);

  // While the account can't be loaded, nobody can tell whether the earlier payment succeeded, so
  // the same goods must not be paid for again.
  isReached = false;
  expect(await payBy('card_1', send, large)).toBeUndefined();
  isReached = true;
  // The payment that could not be verified has succeeded after all, and the page has already loaded the new account.
  account.extraRequestsCount = 2500;
  // A new snapshot would already contain the 2500 requests and show no growth. The payment is
  // found only by comparing with the account before the unverified payment, which had 0.
  userStore.setState({ user: { ...account } });
  expect(await payBy('card_1', send, large)).toBe('paid');
  expect(send).not.toHaveBeenCalled();
  // The earlier payment has been accounted for by now, so this is a new purchase and is sent.
  expect(await payBy('card_1', send, large)).toBe('paid');
  expect(send).toHaveBeenCalledTimes(1);

  // A new payment is sent if the unverified one has really failed, or if the user buys other goods.
  await closeUnverified(large);
  // The count is still 2500, as it was before the lost payment. So that payment has failed, and
  // this one is sent.
  expect(await payBy('card_1', send, large)).toBe('paid');
  expect(send).toHaveBeenCalledTimes(2);
  await closeUnverified(large);
  // The count grows from 2500 to 5000, which fits the large goods. The small ones, at 149 instead
  // of 990, are a different purchase and must still be sent.
  account.extraRequestsCount += 2500;
  expect(await payBy('card_1', send, small)).toBe('paid');
  expect(send).toHaveBeenCalledTimes(3);
});

test('a payment is not repeated if the account shows it some time after a fault of the service', async () => {
  const account = { ...buyer };
  fakeService({ 'GET /user': () => account });
  // Rejects each time, so the second result "paid" can't come from sending.
  const send = vi.fn(reject(fault));
  await payBy('card_1', send);
  // The check right after the fault still saw 0, so the payment was remembered. The check before
  // the next payment sees 250 and sends nothing.
  account.extraRequestsCount = 250;
  expect(await payBy('card_1', send)).toBe('paid');
  expect(send).toHaveBeenCalledTimes(1);
});

test('if the user has closed the browser tab for the payment page, they stay on this page', async () => {
  fakeService({ 'GET /user': buyer });
  const blank = {
    closed: true,
    document: document.implementation.createHTMLDocument(),
    close() {},
    location: { replace: vi.fn() },
  };
  vi.stubGlobal('open', () => blank);
  const here = window.location.href;
  // The address differs from the current one only after the `#`. jsdom carries out such a
  // navigation, so the next line would notice if the payment page replaced this page.
  expect(await payBy('new_card', async () => `${here}#bank`)).toBeUndefined();
  expect(window.location.href).toBe(here);
  expect(messages()).toEqual(['common:error_payment_repeat']);
});

test('after the user has paid for requests on the payment page, no plan is offered, and a toast tells their number', async () => {
  const account = { ...buyer };
  fakeService({ 'GET /user': () => account });
  vi.stubGlobal('open', () => ({
    closed: false,
    document: document.implementation.createHTMLDocument(),
    location: { replace() {} },
  }));
  openDialog('subscription');
  await payBy('new_card', async () => 'https://pay.example');
  expect(isDialogOpen('subscription')).toBe(false);
  // The goods arrive only after the payment page has opened, so the client learns of them when it
  // loads the account again.
  account.extraRequestsCount = 250;
  await refetchUser();
  expect(messages()).toEqual(['common:menu_additional_requests: 250']);
});

/**
 * A payment that didn't go through `pay` in this tab. Its `buyer` has 0 requests.
 */
const payment: Payment = {
  id: 'of-another-tab',
  goods: { kind: 'requests' },
  text: '250 requests',
  dialog: 'extraRequests',
  payload: 'card_1',
  state: 'running',
  buyer,
};

test('while the account cannot be loaded, an older record of it does not prove a payment', async () => {
  fakeService({ 'GET /user': errorResponse(503) });
  // Since this record was loaded, the user has spent these requests in another browser tab.
  userStore.setState({ user: { ...buyer, extraRequestsCount: 500 } });
  // The page's record of 500 against the `buyer` count of 0 looks like growth, but it wasn't
  // loaded after the payment, so the payment stays unverified.
  await verifyPayment(payment);
  expect(messages()).toEqual(['common:error_payment_verification']);
});

test('if the account does not show the goods yet, or cannot be loaded, the client loads it again', async () => {
  // Each request takes the next answer: a failure, then the old count of 0, then 250.
  const answers = [errorResponse(503), buyer, { ...buyer, extraRequestsCount: 250 }];
  fakeService({ 'GET /user': () => answers.shift() });
  expect(await payBy('card_1', async () => ({}))).toBe('paid');
  // `pay` may resolve before the last answer has been read, so the test waits for the count.
  await vi.waitFor(() => expect(userStore.getState().user?.extraRequestsCount).toBe(250));
});

/** Stores a payment, and tells this browser tab of it as if another one had stored it. */
function storeInOtherTab(stored: Payment) {
  syncPayments();
  storePayment(stored);
  const newValue = JSON.stringify(stored);
  // Browsers send this event to the other tabs and not to the one that wrote, so the test has to
  // dispatch it itself.
  window.dispatchEvent(new StorageEvent('storage', { key: storageKeys.UNFINISHED_PAYMENT, newValue }));
}

test('after a payment on the payment page, a dialog that the user opens stays open if the page shows the goods', async () => {
  const user = { ...buyer, extraRequestsCount: 250 };
  fakeService({ 'GET /user': user });
  userStore.setState({ user });
  // The page already shows 250 requests against 0 in the payment's `buyer`. The refetch below
  // brings the same 250, which must not close a dialog that was opened in between.
  storeInOtherTab({ ...payment, state: 'onPage' });
  openDialog('extraRequests');
  await refetchUser();
  expect(isDialogOpen('extraRequests')).toBe(true);
});

test.each([
  ['repeats no toast that the user has read in another one', true, []],
  ['shows the toast that nobody has read yet', false, ['common:payment_successful']],
])('a browser tab that was hidden at the end of a payment %s', (_, isRead, shown) => {
  fakeService({ 'GET /user': buyer });
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  storeInOtherTab({ ...payment, state: 'paid' });
  // Stands for the other tab, where the user has read the toast: the stored payment is gone by the
  // time this tab becomes visible.
  if (isRead) localStorage.removeItem(storageKeys.UNFINISHED_PAYMENT);
  hidden.mockReturnValue(false);
  // Changing the mocked getter fires no event, so the test sends the one that tells the page it is
  // visible again.
  document.dispatchEvent(new Event('visibilitychange'));
  expect(messages()).toEqual(shown);
});

test('a payment is not stored for another user who has signed in in another browser tab', async () => {
  fakeService({ 'GET /user': buyer });
  await refetchUser();
  // The stored owner is now user 2, while this page has loaded user 1, so `storePayment` must
  // write nothing.
  localStorage.setItem(storageKeys.PAGE_OWNER, '2');
  // Reads local storage at the moment of sending, when `setAndStorePayment` has already run. The
  // payment itself is still sent.
  const send = vi.fn(async () => localStorage.getItem(storageKeys.UNFINISHED_PAYMENT));
  await payBy('card_1', send);
  await expect(send.mock.results[0]?.value).resolves.toBeNull();
});
