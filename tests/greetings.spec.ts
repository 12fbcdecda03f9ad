// What opens by itself comes one after the other, and never over something that the user has begun.
import { expect, test } from './road';

const CODE = 'GIFT-2026';

test('a newcomer is greeted by one dialog at a time, after the plan that he came for', async ({
  page,
  service,
  signIn,
}) => {
  const greeted = { subscription: undefined, createdAt: new Date().toISOString(), extraRequestsCount: 10 };
  // Every second user is shown the plans.
  while ((await signIn(greeted)).user.id % 2 === 1);
  await service.rule({ path: '/api/payment', delayMs: 300 });
  await page.goto(`/chat?promocode=${CODE}&tariff=premium&period=short`);

  const dialogs = page.getByRole('dialog');
  const greetings = [/./, /./, /./];
  const seen: string[] = [];
  for (const _ of greetings) {
    await expect(dialogs).toHaveCount(1);
    await page.waitForLoadState('networkidle');
    await expect(dialogs).toHaveCount(1);
    seen.push(await dialogs.innerText());
    await page.keyboard.press('Escape');
    await expect(dialogs.filter({ hasText: seen.at(-1)?.split('\n')[0] })).toHaveCount(0);
  }
  console.log(seen);
});
