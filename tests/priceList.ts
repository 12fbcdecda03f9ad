// Opens the price list and chooses a plan, for browser tests.
import type { Page } from '@playwright/test';

/**
 * A user with a plan, but without requests left. Such a user can buy every plan, not only a higher one. Users without a
 * plan may first see a notice about free requests.
 */
export const USER_WITHOUT_REQUESTS = { subscription: { type: 'standard', leftAnswersCount: 0 } };

export async function openPriceList(page: Page) {
  await page.goto('/chat');
  await page.getByTestId('bump_subscription').click();
}

export async function choosePlan(page: Page, plan: string, period: string) {
  await page.getByTestId(`choose_plan_${plan}`).click();
  await page.getByTestId(`subscription_button_${period}`).click();
}
