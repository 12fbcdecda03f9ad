// Tests that content which loads late doesn't move what the user reads or is about to click.
import { expect, holdRequest, test } from './fixtures';

test('the greeting appears together with the questions below it, and alone only on a slow connection', async ({
  page,
  signIn,
}) => {
  await signIn();
  // A CSS animation delays the greeting. This style sheet pauses the animation, so that the greeting stays hidden until
  // the test removes the style sheet.
  await page.addInitScript(() => {
    const stopped = new CSSStyleSheet();
    stopped.replaceSync('* { animation-play-state: paused !important }');
    document.adoptedStyleSheets.push(stopped);
  });
  // The questions cannot arrive until letGo is called, which stands for the slow connection.
  const letGo = await holdRequest(page, '/api/message/contexts/*');
  await page.goto('/chat');
  const greeting = page.locator('[data-author=assistant]');
  // toBeHidden also passes for an element that doesn't exist. So the greeting must be in the page
  // first, or the check below would prove nothing.
  await expect(greeting).toBeAttached();
  await expect(page.getByTestId('chat_input')).toBeVisible();
  await expect(greeting).toBeHidden();

  await page.evaluate(() => document.adoptedStyleSheets.pop());
  await expect(greeting).toBeVisible();

  letGo();
  // The init script runs again on reload and pauses the animation again. If the greeting is
  // visible now, the arrival of the questions has shown it, not the end of the delay.
  await page.reload();
  await expect(page.getByTestId('suggested_question')).toHaveCount(4);
  await expect(greeting).toBeVisible();
});

test("the model's icon moves nothing beside it when it appears", async ({ page, signIn }) => {
  await signIn();
  const letGo = await holdRequest(page, '/api/models**');
  await page.goto('/chat');
  const prompts = page.getByTestId('promt_modal');
  await expect(page.getByTestId('suggested_question')).toHaveCount(4);
  // boundingBox reads the position once and doesn't retry. The questions must therefore be there
  // already, or their arrival could be mistaken for a shift caused by the icon.
  const before = await prompts.boundingBox();
  letGo();
  await expect(page.getByTestId('chat_model_switcher_button').locator('[style*="--on-light"]')).toBeVisible();
  expect(await prompts.boundingBox()).toEqual(before);
});

test('the pictures in the instructions for phones do not move their dialog when they load', async ({
  page,
  signIn,
}) => {
  await signIn();
  await page.setViewportSize({ width: 390, height: 844 });
  const letGo = await holdRequest(page, '/instructionPWA/*');
  await page.goto('/chat');
  await page.getByRole('button', { name: 'menu', exact: true }).click();
  await page.getByTestId('burger_menu_header_item_mobile_instruction').click();
  const dialog = page.getByRole('dialog');
  await expect(dialog.locator(':focus')).toHaveCount(1);
  const picture = dialog.getByAltText('instruction').first();
  const close = dialog.getByRole('button', { name: 'Close' }).first();
  const before = await close.boundingBox();
  letGo();
  // naturalWidth is 0 until the browser has the picture's data. Without this wait, the second
  // measurement could come before the picture and see no shift.
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0);
  expect(await close.boundingBox()).toEqual(before);
});
