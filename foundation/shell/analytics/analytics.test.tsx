// @vitest-environment jsdom
import { render, renderHook } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { UserRecord } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { identifyAnalyticsUser, startAnalytics, useAnalytics, ymHit, ymReachGoal } from './analytics';
import { type AnalyticsClient, setAnalyticsClient } from './analyticsClient';
import { YandexMetrikaTracker } from './YandexMetrikaTracker';

/**
 * `satisfies` checks this fake against the client's type but keeps the types of the mocks, so the
 * tests can read `mock.calls`.
 */
const sent = {
  identify: vi.fn(),
  capture: vi.fn(),
  captureException: vi.fn(),
  reset: vi.fn(),
} satisfies AnalyticsClient;

beforeEach(() => {
  // All tests share the one fake client, so the calls of the previous test must be forgotten
  // before the next one counts its own.
  vi.clearAllMocks();
  setAnalyticsClient(sent);
});
afterEach(() => setAnalyticsClient(null));

/**
 * The cast allows a partial record. It has a `telegramId` but no `vkId`, which gives `use_tg` true
 * and `use_vk` false below.
 */
const user = {
  id: 7,
  telegramId: 5,
  subscription: { type: 'premium', subscriptionPeriodType: 'long', createdAt: '2026-01-01T00:00:00Z', daysActive: 2 },
} as UserRecord;

describe('uncaught errors', () => {
  // The handler reads nothing but `reason`, so a plain event with that property added is enough.
  const rejection = (reason: unknown) => Object.assign(new Event('unhandledrejection'), { reason });

  test('are reported until the reports are ended', () => {
    const stop = startAnalytics();
    const error = new Error('broken');
    window.dispatchEvent(
      new ErrorEvent('error', { error, message: 'broken', filename: 'https://x.example/?token=t', lineno: 3 }),
    );
    window.dispatchEvent(rejection('no answer'));
    stop();
    window.dispatchEvent(rejection('too late'));

    // The file name loses its query because it is an address. A rejection with a text is wrapped
    // in an `Error`, and "too late" is missing because `stop` had already removed both listeners.
    expect(sent.captureException.mock.calls).toEqual([
      [error, { message: 'broken', filename: 'https://x.example/', lineno: 3, stack: error.stack }],
      [new Error('no answer'), { type: 'unhandledRejection' }],
    ]);
  });

  test('are not reported without a project key', () => {
    setAnalyticsClient(null);
    // Without a client, `startAnalytics` returns before it adds its listeners, so the spy must see
    // no call.
    const listen = vi.spyOn(window, 'addEventListener');
    startAnalytics();
    expect(listen).not.toHaveBeenCalled();
  });
});

describe('useAnalytics', () => {
  test('sends the properties of the user once, and again only when they change', () => {
    const { rerender } = renderHook(useAnalytics, { initialProps: { user } });
    // The clone is a different object with equal content. The hook compares the properties as JSON
    // text, so its effect doesn't run again.
    rerender({ user: structuredClone(user) });
    // The end date is the start plus `daysActive`: January 1 and 2 days give January 3.
    expect(sent.identify.mock.calls).toEqual([
      [
        '7',
        {
          user_id: 7,
          subscription_plan: 'premium',
          subscription_period: 'long',
          subscription_start_date: '2026-01-01T00:00:00.000Z',
          subscription_end_date: '2026-01-03T00:00:00.000Z',
          use_tg: true,
          use_vk: false,
          use_web: true,
        },
        undefined,
      ],
    ]);

    // Without a subscription the JSON text differs, so the user is sent a second time, with the
    // plan "free" and null for the dates.
    rerender({ user: { ...user, subscription: undefined } });
    expect(sent.identify).toHaveBeenCalledTimes(2);
    expect(sent.identify.mock.lastCall?.[1]).toMatchObject({ subscription_plan: 'free', subscription_end_date: null });
  });

  test('adds the standard properties to every event, unless the event has its own', () => {
    // The empty campaign is sent as an empty text, because the hook replaces only null and
    // undefined with null.
    const utmQuery = { utmSource: 'ads', utmCampaign: '', utmQuery: '', connectBusiness: 'secret' };
    const { result } = renderHook(() => useAnalytics({ utmQuery }));
    result.current.trackAnalytics(
      7,
      'One',
      { platform: 'tv' },
      { selectedSubscription: { tariff: 'pro', period: null } },
    );
    result.current.trackAnalytics(null, 'Two');

    const [[, one], [, two]] = sent.capture.mock.calls as [[string, object], [string, object]];
    // The event's own properties are spread last, so "tv" wins over the standard "web".
    // `from_price` is true because a tariff alone is enough, even when the period is null.
    expect(one).toMatchObject({ user_id: 7, utm_source: 'ads', utm_campaign: '', platform: 'tv', from_price: true });
    expect(two).toMatchObject({ user_id: null, platform: 'web', environment: 'production', from_price: false });
    // Each event gets a random `insert_id` of its own, so the two must differ.
    expect(one).not.toMatchObject({ insert_id: (two as { insert_id: string }).insert_id });
  });

  test('deletes the id of the visitor at sign-out', () => {
    // biome-ignore lint/suspicious/noDocumentCookie: the cookie that the call must remove
    document.cookie = 'anonymous_id=1; path=/';
    // The sign-out has two parts: the cookie is deleted here, and the client is told to forget the
    // user.
    renderHook(() => useAnalytics()).result.current.resetAnalytics();
    expect(document.cookie).toBe('');
    expect(sent.reset).toHaveBeenCalledOnce();
  });
});

test('the user’s properties say whether the id is even or odd', () => {
  identifyAnalyticsUser(8);
  expect(sent.identify).toHaveBeenCalledWith('8', { user_id_parity: 'even' }, undefined);
});

describe('the Metrika counter', () => {
  // The tests write the counter id into the shared `appConfig`. The `afterEach` below resets it
  // together with `window.ym` and the script tag, so that no test finds the counter of the one
  // before.
  const settings = appConfig as { METRIKA_COUNTER_ID: string };
  // `MemoryRouter` keeps its address to itself, so `window.location` doesn't change with the
  // visit. The tracker takes the path from the router.
  const visit = (address: string) =>
    render(
      <MemoryRouter initialEntries={[address]}>
        <YandexMetrikaTracker>page</YandexMetrikaTracker>
      </MemoryRouter>,
    );
  afterEach(() => {
    settings.METRIKA_COUNTER_ID = '';
    window.ym = undefined;
    document.head.replaceChildren();
  });

  test('loads nothing without a counter id', () => {
    settings.METRIKA_COUNTER_ID = '';
    visit('/chat');
    ymReachGoal('register');
    expect(document.querySelector('script')).toBeNull();
    expect(window.ym).toBeUndefined();
  });

  test('stores the commands until its script has loaded, and sends no secrets', () => {
    settings.METRIKA_COUNTER_ID = '123';
    visit('/share?token=secret&source=iframe');
    ymReachGoal('register');
    ymHit('/chat');
    expect(document.querySelectorAll('script')).toHaveLength(1);
    // The commands wait in the queue `a` in the order of the calls. The id "123" has become a
    // number, the token is gone from every address, and the second hit names the first one's
    // cleaned address as its referrer.
    expect(window.ym?.a).toEqual([
      [123, 'init', expect.objectContaining({ defer: true, sendTitle: false })],
      [123, 'hit', '/share?source=iframe', { title: '/share?source=iframe', referer: '' }],
      [123, 'reachGoal', 'register'],
      [123, 'hit', '/chat', { title: '/chat', referer: `${window.location.origin}/share?source=iframe` }],
    ]);
  });
});
