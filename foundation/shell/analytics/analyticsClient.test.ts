// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import { appConfig } from '~/foundation/config/appConfig';
import { analyticsClient, openAnalyticsClient } from './analyticsClient';

/**
 * The library stores its cookie in encoded form, so the text must be decoded before a search for
 * slashes or quotes can find anything.
 */
const cookies = () => decodeURIComponent(document.cookie);

beforeEach(() => {
  Object.assign(appConfig, { ANALYTICS_KEY: 'project', ANALYTICS_HOST: 'https://analytics.example' });
  // The address holds a secret in the query and another in the fragment, so the tests cover both.
  window.history.replaceState(null, '', '/share?token=secret&source=iframe#secret');
  // Answers every request locally, so that the real library sends nothing over the network.
  vi.stubGlobal('fetch', async () => new Response('{}'));
});

test('the real library sends earlier calls after it has loaded, without the secrets in the address', async () => {
  document.title = 'A secret that was shared';
  // Imitates a cookie that already holds a full share address. The test expects that address to be
  // shortened to "/s/" as well.
  const ofEarlierVersion = { $initial_person_info: { r: '$direct', u: 'https://tavrin.example/s/secret' } };
  // biome-ignore lint/suspicious/noDocumentCookie: the test sets the analytics library's cookie, and jsdom has no `cookieStore`
  document.cookie = `ph_project_posthog=${encodeURIComponent(JSON.stringify(ofEarlierVersion))}`;

  openAnalyticsClient();
  // These three calls come before the library's import is awaited, so they must be kept and sent
  // later in the same order.
  analyticsClient()?.identify('7', { user_id: 7 });
  analyticsClient()?.capture('Message Sent', { count: 'free' });
  analyticsClient()?.captureException(new Error('broken'));
  const { posthog } = await import('posthog-js');
  const events: { event: string }[] = [];
  posthog.on('eventCaptured', (event) => events.push(event));
  // The exception was reported last, so once it has arrived, the two earlier events are there too.
  await vi.waitFor(() => expect(events.map(({ event }) => event)).toContain('$exception'));

  expect(events.map(({ event }) => event).filter((event) => event !== '$pageview')).toEqual([
    '$identify',
    'Message Sent',
    '$exception',
  ]);
  // Proves that the page's address is sent at all. Otherwise the check for "secret" below could
  // pass with no address in the events.
  expect(JSON.stringify(events)).toContain('/share?source=iframe');
  expect(cookies()).toContain('"https://tavrin.example/s/"');
  expect(JSON.stringify(events) + cookies()).not.toContain('secret');
});

test('after a sign-out, the address in the cookie of the library contains no secrets', async () => {
  openAnalyticsClient();
  analyticsClient()?.reset();
  analyticsClient()?.capture('Message Sent');
  // The quote right after "iframe" shows that the stored address ends there, without the fragment.
  await vi.waitFor(() => expect(cookies()).toContain('/share?source=iframe"'));
});

const TOOLBAR = JSON.stringify({ action: 'ph_authorize', token: 'project' });

// Each row offers the same setting in another place: three in the fragment of the address, in
// different forms, and one in the local storage.
test.each([
  ['a link', `__posthog=${encodeURIComponent(TOOLBAR)}`, ''],
  ['a link in base64', `__posthog=${btoa(TOOLBAR)}`, ''],
  ['a link of the older form', `state=${encodeURIComponent(TOOLBAR)}`, ''],
  ['a stored setting of an earlier visit', '', TOOLBAR],
])('%s cannot load the toolbar of the analytics vendor', async (_, hash, left) => {
  window.location.hash = hash;
  localStorage.setItem('_postHogToolbarParams', left);
  openAnalyticsClient();
  const { posthog } = await import('posthog-js');
  posthog.toolbar?.maybeLoadToolbar();
  // The toolbar would arrive through a script tag, so an empty list shows that it wasn't loaded.
  expect(Array.from(document.scripts, ({ src }) => src)).toEqual([]);
});
