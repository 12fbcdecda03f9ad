// Tests what users do every day. All browser engines run the same steps.
import type { Service } from '../fixtures';
import type { EnginePage } from './session';

/**
 * Gives a CSS selector, because it serves both WebDriver's element search and `querySelector`
 * inside the page.
 */
const named = (id: string) => `[data-test-id="${id}"]`;

/**
 * Contains a code block, a formula and a table, one for each selector that `ask` looks for.
 * Backticks and backslashes are escaped for the template literal, so the service gets `\pi`.
 */
const ANSWER = `Area:

\`\`\`python
def area(radius):
    return 3.14 * radius ** 2
\`\`\`

$$A = \\pi r^2$$

| Radius | Area |
|---|---|
| 1 | 3.14 |
`;

/** Signs in as a new user, and returns the token of a session of this user. */
async function signIn(page: EnginePage, service: Service) {
  // The account is created directly in the service, so only the sign-in form itself is tested
  // here. The token lets later steps create chats for this user.
  const { email, password, token } = await service.createUser();
  await page.open(`${service.address}/auth/sign-in`);
  await page.type(named('sign_in_form_email'), email);
  await page.type(named('sign_in_form_password'), password);
  await page.click(named('sign_in_form_submit'));
  return token;
}

async function chooseModel(page: EnginePage) {
  await page.click(named('chat_model_switcher_button'));
  await page.see('model cards that show all they hold', () => {
    const faces = [...document.querySelectorAll('li > [data-model]')];
    // Leaves out cards that reach below the window.
    const shown = faces.filter((face) => face.getBoundingClientRect().bottom < innerHeight);
    // A card is whole if its last child ends above the bottom edge of its list item. If either is
    // missing, the comparison is with NaN and gives false.
    const isWhole = ({ parentElement, lastElementChild }: Element) =>
      Number(lastElementChild?.getBoundingClientRect().bottom) < Number(parentElement?.getBoundingClientRect().bottom);
    // Needs at least two cards, because `every` is also true for an empty list, before the cards
    // are drawn.
    return shown.length > 1 && shown.every(isWhole);
  });
  await page.click(named('model_switcher_gpt-4.1-mini'));
  // The selector is passed as a value, because the function reaches the page as text and can't use
  // `named` there.
  await page.see(
    'the chosen model',
    (css) => document.querySelector(css)?.textContent?.includes('GPT-4.1 mini'),
    named('chat_model_switcher_button'),
  );
}

async function ask(page: EnginePage, service: Service) {
  // The answer has to be set before the question is sent.
  await service.answer({ text: ANSWER });
  await page.type(named('chat_input'), 'How large is a circle?');
  await page.click(named('input_submit'));
  // Each part is searched only inside messages, for example as `[data-message-id] td`. A missing
  // element gives NaN, which isn't above 0, so `see` tries again until the part is drawn with some
  // height.
  for (const part of ['pre code span', '.katex-html', 'td']) {
    await page.see(
      `${part} in the answer`,
      (css) => Number(document.querySelector(`[data-message-id] ${css}`)?.getBoundingClientRect().height) > 0,
      part,
    );
  }
}

async function keepWhatIsUnsent(page: EnginePage, photo: string) {
  // An image that isn't loaded or is broken has a `naturalWidth` of 0. Blob addresses end with
  // their page, so after the reload this finds a photo only if the client has built it again from
  // what it stored.
  const isKept = (css: string) =>
    document.querySelector<HTMLTextAreaElement>(css)?.value === 'What is this?' &&
    [...document.images].some(({ src, naturalWidth }) => src.startsWith('blob:') && naturalWidth > 0);
  await page.type(named('attach_file'), photo);
  await page.type(named('chat_input'), 'What is this?');
  await page.see('the photo beside its words', isKept, named('chat_input'));
  await page.reload();
  await page.see('both again after a reload', isKept, named('chat_input'));
}

/** Opens long chats several times, because browsers can lose the scroll position while earlier messages are drawn. */
async function openLongChats(page: EnginePage, service: Service, token: string) {
  const { chatIds } = await service.control<{ chatIds: number[] }>('POST', '/chats', {
    token,
    count: 4,
    messages: 300,
  });
  for (const id of chatIds) {
    await page.open(`${service.address}/chat?chat_id=${id}`);
    // Waits for the first message, so that the next function finds the scroller with content.
    await page.see('the end of a long chat', () => document.querySelector('[data-scroller] [data-message-id]'));
    // WebDriver waits for the promise of this function. A change of position or height within 60
    // frames, about a second on a 60 Hz screen, returns false, and `see` starts again with new
    // values.
    await page.see('the end of a long chat after all messages are drawn', async () => {
      const list = document.querySelector('[data-scroller]') as Element;
      const { scrollTop, scrollHeight, clientHeight } = list;
      for (let frames = 0; frames < 60; frames += 1) {
        await new Promise(requestAnimationFrame);
        if (list.scrollTop !== scrollTop || list.scrollHeight !== scrollHeight) return false;
      }
      // Browsers can report fractions of a pixel, so less than 2 px from the end counts as the
      // end. With a height of 5000, a view of 700 and a position of 4299.5, the rest is 0.5.
      return scrollHeight - scrollTop - clientHeight < 2;
    });
  }
}

async function makePicture(page: EnginePage, service: Service) {
  await page.open(`${service.address}/chat?chat_id=-2`);
  await page.type(named('studio_prompt'), 'A red boat');
  await page.click(named('input_submit'));
  // The element can exist before its file has arrived, so the width of the loaded picture is
  // checked too.
  await page.see('the finished picture', () =>
    [...document.images].some(({ alt, naturalWidth }) => alt.includes('A red boat') && naturalWidth > 0),
  );
  // This loads a new page, so the gallery can't rely on what the studio held in memory.
  await page.open(`${service.address}/images`);
  await page.see(
    'the picture in the gallery',
    (css) => Number(document.querySelector<HTMLImageElement>(`${css} img`)?.naturalWidth) > 0,
    named('gallery_tile'),
  );
}

async function changeLooks(page: EnginePage) {
  const isDark = () => document.documentElement.dataset.mantineColorScheme === 'dark';
  await page.click(named('theme_toggle'));
  await page.see('dark colours', isDark);
  await page.click('header [aria-haspopup="menu"]');
  await page.click(named('language_selector_item_de'));
  // The language is awaited first. The colours were dark before the change too, so checking them
  // first would not show that they outlast it.
  await page.see('German, still in dark colours', () => document.documentElement.lang === 'de');
  await page.see('German, still in dark colours', isDark);
}

/** Goes through all tasks. `photo` is the path of a picture file. */
export async function testEverydayTasks(page: EnginePage, service: Service, photo: string) {
  // The order matters: all later steps need the signed-in user, and `openLongChats` needs the
  // token.
  const token = await signIn(page, service);
  await chooseModel(page);
  await ask(page, service);
  await keepWhatIsUnsent(page, photo);
  await openLongChats(page, service, token);
  await makePicture(page, service);
  await changeLooks(page);
  // Checks the page that the last step left behind: the gallery in German and in dark colours.
  await page.see('a page no wider than its window', () => document.documentElement.scrollWidth <= innerWidth);
}
