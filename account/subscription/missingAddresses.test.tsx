// @vitest-environment jsdom
// Tests a deployment without a Telegram bot, a VK community or a support address.
import { MantineProvider } from '@mantine/core';
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { appConfig } from '~/foundation/config/appConfig';
import { ReceiptEmailStep } from './ReceiptEmailStep';
import { buildPlanFeatureSections } from './usePlanTable';

/**
 * A copy, because the tests change the shared `appConfig` object in place. It has to be taken
 * before the first test runs.
 */
const settings = { ...appConfig };

afterEach(() => {
  cleanup();
  Object.assign(appConfig, settings);
});

test('the plan table lists no platform without an address', () => {
  // Index 1 is the section of platforms, and null leaves out the models. It is a function because
  // the rows read `appConfig` when they are built, so each change needs a new call.
  const platforms = () => buildPlanFeatureSections(null)[1]?.items.map(({ link }) => link);
  const set = { SITE_URL: 'https://site.example', TELEGRAM_BOT_URL: '', EXTENSION_STORE_URL: '', VK_COMMUNITY_URL: '' };
  Object.assign(appConfig, set);
  expect(platforms()).toEqual(['https://site.example']);
  // `EXTENSION_STORE_URL` is still empty from the first assignment, so the extension stays out
  // between the site and the bot.
  Object.assign(appConfig, { TELEGRAM_BOT_URL: '/bot', VK_COMMUNITY_URL: '/vk' });
  expect(platforms()).toEqual(['https://site.example', '/bot', '/vk']);
});

test.each([
  ['', true],
  ['support@site.example', false],
])('with the support address "%s", the buyer must enter an address for the receipt: %s', (SUPPORT_EMAIL, isNeeded) => {
  Object.assign(appConfig, { SUPPORT_EMAIL });
  render(
    <MantineProvider>
      <ReceiptEmailStep email="" isBusy={false} onSubmit={() => {}} />
    </MantineProvider>,
  );
  // The button is disabled exactly when both the buyer's e-mail and the support address are empty.
  expect(screen.getByRole<HTMLButtonElement>('button').disabled).toBe(isNeeded);
});
