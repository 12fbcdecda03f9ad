// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { appConfig } from '~/foundation/config/appConfig';
import { analyticsClient, openAnalyticsClient } from './analyticsClient';

test('the library itself sends what was called before it loaded, without the secrets of the page', async () => {
  Object.assign(appConfig, { ANALYTICS_KEY: 'project', ANALYTICS_HOST: 'https://analytics.example' });
  window.history.replaceState(null, '', '/share?token=secret&source=iframe');
  document.title = 'A secret that was shared';
  vi.stubGlobal('fetch', async () => new Response('{}'));

  openAnalyticsClient();
  analyticsClient()?.identify('7', { user_id: 7 });
  analyticsClient()?.capture('Message Sent', { count: 'free' });
  analyticsClient()?.captureException(new Error('broken'));
  const { posthog } = await import('posthog-js');
  const events: { event: string }[] = [];
  posthog.on('eventCaptured', (event) => events.push(event));
  await vi.waitFor(() => expect(events.map(({ event }) => event)).toContain('$exception'));

  expect(events.map(({ event }) => event).filter((event) => event !== '$pageview')).toEqual([
    '$identify',
    'Message Sent',
    '$exception',
  ]);
  expect(JSON.stringify(events)).toContain('/share?source=iframe');
  expect(JSON.stringify(events)).not.toContain('secret');
});
