// The way to the payment methods, and what a slow bank is like, for browser tests.
import type { Page } from '@playwright/test';

/** A plan without requests left: everything is open to its owner, and no notice greets him. */
export const USER_WITHOUT_REQUESTS = { subscription: { type: 'standard', leftAnswersCount: 0 } };

export async function openPriceList(page: Page) {
  await page.goto('/chat');
  await page.getByTestId('bump_subscription').click();
}

export async function choosePlan(page: Page, plan: string, period: string) {
  await page.getByTestId(`choose_plan_${plan}`).click();
  await page.getByTestId(`subscription_button_${period}`).click();
}
