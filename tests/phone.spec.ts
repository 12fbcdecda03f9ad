// The client in the phone application, whose native side is played.
import type { Page } from '@playwright/test';
import { type FakePhoneSettings, installFakePhone } from '../foundation/native/fakePhone';
import { openPriceList, USED_UP } from './priceList';
import { expect, type Service, test } from './road';

// Each starts the application anew.
test.slow();
test.use({ viewport: { width: 390, height: 844 }, hasTouch: true });

/** The news are fetched by the phone itself. */
const startPhone = (page: Page, service: Service, platform: FakePhoneSettings['platform']) =>
  page.addInitScript(installFakePhone, {
    platform,
    downloads: { [`${service.address}/rss.xml`]: '<rss><channel /></rss>' },
  });

test("an iPhone's application keeps its language and its colour mode without cookies", async ({
  page,
  service,
  signIn,
}) => {
  await startPhone(page, service, 'ios');
  await signIn();
  await page.goto('/chat');
  await page.getByRole('button', { name: 'menu' }).click();
  await page.getByText('Dark theme').click();
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Select language' }).click();
  await page.getByTestId('language_selector_item_de').click();
  await expect(page.locator('html')).toHaveAttribute('lang', 'de');
  await page.reload();
  await expect(page.locator('html')).toHaveAttribute('lang', 'de');
  await expect(page.locator('html')).toHaveAttribute('data-mantine-color-scheme', 'dark');
});

test("an iPhone's browser gets the payment page, and the application stays", async ({ page, service, signIn }) => {
  await startPhone(page, service, 'ios');
  await signIn(USED_UP);
  // Such an answer leaves a page where it is, as the application does that hands the address on.
  await page.route('**/pay/**', (route) => route.fulfill({ status: 204 }));
  const handedOn = page.waitForRequest('**/pay/**');
  await openPriceList(page);
  // A screen reader presses without touching.
  await page.getByRole('button', { name: '3 months' }).click();
  await expect(page.getByRole('button', { name: '3 months' })).toHaveAttribute('aria-pressed', 'true');
  await page.getByTestId('choose_plan_premium').click();
  await page.getByTestId('payment_method_new_card').click();
  await handedOn;
  await expect(page).toHaveURL(/\/chat$/);
});

test("Android's Back leaves the application from its first page only", async ({ page, service, signIn }) => {
  await startPhone(page, service, 'android');
  await signIn();
  const pressBack = () => page.evaluate(() => window.fakePhone.pressBack());
  const leavings = () =>
    page.evaluate(() => window.fakePhone.calls.filter(([name]) => name === 'App.minimizeApp').length);
  await page.goto('/chat');
  const list = page.getByRole('dialog', { name: 'Chat', exact: true });
  await page.getByRole('button', { name: 'Chat', exact: true }).click();
  await expect(list).toBeVisible();
  await pressBack();
  await expect(list).toBeHidden();
  expect(await leavings()).toBe(0);
  await pressBack();
  await expect.poll(leavings).toBe(1);
});

test.describe("an answer's web page", () => {
  test.use({ expectedError: /Blocked script execution|Content Security Policy/ });

  for (const platform of ['ios', 'android'] as const) {
    test(`gets no hold of the ${platform} application`, async ({ page, service, signIn }) => {
      await startPhone(page, service, platform);
      await signIn();
      const call = {
        type: 'message',
        pluginId: 'Share',
        methodName: 'share',
        callbackId: "' + fakePhone.calls.push(['a script of the thief']) + '",
        options: { url: 'https://thief.example' },
      };
      const script = `window.androidBridge?.postMessage('${JSON.stringify(call).replaceAll("'", "\\'")}');
      window.webkit?.messageHandlers.bridge.postMessage(${JSON.stringify(call)});
        document.write('Drawn by a script. ');`;
      const leaving = `${service.address}/api/user/leave-user`;
      const html = `<script>${script}</script><img src="${leaving}"><a href="${leaving}"><h1>Salad</h1></a>`;
      await service.answer({ text: `\`\`\`html\n${html}\n\`\`\``, times: 1 });
      await page.goto('/chat');
      await page.getByTestId('chat_input').fill('A page about salads');
      await page.getByTestId('input_submit').click();
      await expect(page.getByText('Salad</h1>')).toBeVisible();
      await page.getByRole('button', { name: 'Run' }).click();
      const preview = page.frameLocator('iframe').frameLocator('iframe');
      await expect(preview.locator('body')).toHaveText('Salad', { useInnerText: true });
      await preview.getByRole('link').click();
      await expect(preview.locator('body')).not.toContainText('Salad');
      expect(await service.requests('/api/user/leave-user')).toEqual([]);
      expect(JSON.stringify(await page.evaluate(() => window.fakePhone.calls))).not.toContain('thief');
    });
  }
});
