/*
 * Drives the settings dialog in a real page and compares what the controls show with what the
 * service has received. Both tests change values, poll the service until the requests have
 * arrived, and only then open the settings again. That second opening loads the page anew, so the
 * values it shows can't come from the memory of the earlier page.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';

const openSettings = async (page: Page, address = '/chat') => {
  await page.goto(address);
  await page.getByTestId('modal_settings_chat').click();
};
const inDialog = (page: Page) => page.getByRole('dialog', { name: 'Settings' });

test('settings are saved by the service, are the same after a reload, and are undone if the service refuses them', async ({
  page,
  service,
  signIn,
}) => {
  test.slow();
  await signIn();
  await openSettings(page);
  const followUps = page.getByTestId('settings_page_is_active_potential_question');
  await followUps.check();
  await page.getByTestId('settings_page_set_max_context_length').fill('9000');
  await page.keyboard.press('Enter');
  await inDialog(page).getByRole('button', { name: 'Code style' }).click();
  await page.getByRole('menuitemradio', { name: 'Dark' }).click();

  await inDialog(page).getByRole('button', { name: 'Language model settings' }).click();
  const claude = page.getByRole('slider', { name: 'Claude' });
  // One key press moves a range input by exactly one step, which a drag with the mouse can't
  // promise.
  await claude.press('ArrowLeft');
  await expect(claude).toHaveValue('0.95');

  // The comparison covers the whole list in order: four changes give four requests, and each
  // carries just the field that was changed. Waiting here also keeps the page load below from
  // cutting off a request that is still under way.
  await expect
    .poll(async () => (await service.requests('/api/user/update')).map(({ body }) => body?.settings))
    .toEqual([
      { isPotentialQuestionsActive: true },
      { maxContextLength: 9000 },
      { codeBlockStyle: 'dark' },
      { claudeTemperature: 0.95 },
    ]);

  await openSettings(page);
  await expect(followUps).toBeChecked();
  await expect(page.getByTestId('settings_page_set_max_context_length')).toHaveValue('9000');
  await expect(inDialog(page).getByRole('button', { name: 'Code style: Dark' })).toBeVisible();

  await service.rule({ path: '/api/user/update', status: 503, body: { message: 'Back in a minute' } });
  // Uses click() because uncheck() fails if the box is still checked afterwards, and here the
  // refusal checks it again.
  await followUps.click();
  // Waits for the message first. Otherwise the next check could pass before the click has had any
  // effect.
  await expect(page.getByText('Back in a minute').first()).toBeVisible();
  await expect(followUps).toBeChecked();
});

test('a link can open the questionnaire, whose answers the user can change', async ({ page, service, signIn }) => {
  // Users with an odd id get the questionnaire. It doesn't open by itself here, because the browser has stored that it
  // was already shown.
  await signIn({ id: 90_003 });
  // Runs at each page load, so it also covers the second opening below.
  await page.addInitScript(() => localStorage.setItem('is_show_onboarding', 'true'));
  await openSettings(page, '/chat?open=onboarding');
  await page.getByRole('radio', { name: 'Short: only the point' }).check();
  const aboutUser = page.getByTestId('settings_page_set_about_user');
  await aboutUser.fill('I teach physics');
  // Closes the settings. The text that the user has just typed about themselves must still be saved.
  await page.keyboard.press('Escape');
  await expect(inDialog(page)).toBeHidden();
  // Each answer is sent in a request of its own, and either request may arrive first.
  await expect
    .poll(async () => Object.assign({}, ...(await service.requests('/api/onboarding')).map(({ body }) => body)))
    .toEqual({ onboardingResponseLength: 'short', onboardingAboutUser: 'I teach physics' });

  await openSettings(page, '/chat?open=onboarding');
  await expect(aboutUser).toHaveValue('I teach physics');
  await expect(page.getByRole('radio', { name: 'Short: only the point' })).toBeChecked();
});
