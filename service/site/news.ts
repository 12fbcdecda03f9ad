// The product's news: an RSS feed, its articles, and their cover pictures.
import { Hono } from 'hono';
import { html } from 'hono/html';
import { ServiceFailure } from '../failure';
import { languageOf } from '../language';
import { PICTURE_HEADERS } from '../model/icons';
import { originOf } from '../request';
import type { ServiceEnv } from '../state';
import { showPage } from './page';

interface NewsItem {
  /**
   * Serves as the lookup key, as a part of the article's URL and as the item's identity in the
   * feed, so it must be unique. It goes into the XML unescaped and therefore must not contain
   * characters such as & or <.
   */
  slug: string;
  /**
   * Year, month and day with hyphens. JavaScript reads this form as midnight UTC, so the server's
   * time zone can't shift the day in the feed.
   */
  date: string;
  /**
   * The order is fixed, because the routes pick a text by index: 0 for English, 1 for Russian.
   */
  title: [en: string, ru: string];
  text: [en: string, ru: string];
  /** The hue of the cover picture. */
  hue: number;
}

/**
 * The feed lists the items in this order, newest first. The index of an item also shapes its
 * cover, so a new item at the top changes the sun and hills of all the items after it.
 */
const NEWS: NewsItem[] = [
  {
    slug: 'several-models',
    date: '2026-12-21',
    title: ['One question, several models', 'Один вопрос, несколько моделей'],
    text: [
      'Choose several models, ask once and compare the answers side by side. The best one carries the conversation on.',
      'Выберите несколько моделей, спросите один раз и сравните ответы рядом. Разговор продолжит лучшая.',
    ],
    hue: 222,
  },
  {
    slug: 'image-studio',
    date: '2026-12-14',
    title: ['The image studio has moved in', 'Студия изображений теперь рядом'],
    text: [
      'Create pictures, edit them with words and bring them to life as short clips without leaving the chat page.',
      'Создавайте картинки, правьте их словами и оживляйте в коротких роликах, не уходя со страницы чатов.',
    ],
    hue: 268,
  },
  {
    slug: 'folders',
    date: '2026-12-07',
    title: ['Folders for your chats', 'Папки для чатов'],
    text: [
      'Keep work, study and ideas apart. Drag a chat into a folder, and pin the ones you open every day.',
      'Разложите работу, учёбу и идеи по местам. Перетащите чат в папку и закрепите то, что открываете каждый день.',
    ],
    hue: 190,
  },
  {
    slug: 'voice',
    date: '2026-11-28',
    title: ['Talk instead of typing', 'Говорите, а не печатайте'],
    text: [
      'The voice assistant listens and answers aloud in real time. Choose a voice that you like and interrupt it freely.',
      'Голосовой ассистент слушает и отвечает вслух в реальном времени. Выберите голос по душе и смело перебивайте.',
    ],
    hue: 330,
  },
  {
    slug: 'documents',
    date: '2026-11-19',
    title: ['Ask your documents', 'Спросите у документов'],
    text: [
      'Attach a file and ask about it: a summary, a table or the one figure that you need.',
      'Прикрепите файл и спросите о нём: краткий пересказ, таблицу или ту самую цифру.',
    ],
    hue: 28,
  },
  {
    slug: 'web-search',
    date: '2026-11-09',
    title: ['Answers with sources', 'Ответы с источниками'],
    text: [
      'Models with internet access look things up before they answer and show the pages that they used.',
      'Модели с доступом в интернет сначала ищут, потом отвечают и показывают страницы, на которые опирались.',
    ],
    hue: 160,
  },
  {
    slug: 'run-code',
    date: '2026-10-30',
    title: ['Run code where it was written', 'Запускайте код прямо в ответе'],
    text: [
      'Press run under a Python block to see its output, or open a web page from the answer in the preview beside it.',
      'Нажмите «Запустить» под блоком Python и увидите результат, а веб-страница из ответа откроется рядом.',
    ],
    hue: 245,
  },
  {
    slug: 'team',
    date: '2026-10-16',
    title: ['One plan for the whole team', 'Один тариф на всю команду'],
    text: [
      'A business plan connects up to 30 accounts. Give each colleague a limit and see who needs more.',
      'Бизнес-тариф объединяет до 30 аккаунтов. Задайте каждому лимит и смотрите, кому нужно больше.',
    ],
    hue: 205,
  },
  {
    slug: 'friends',
    date: '2026-10-02',
    title: ['Invite a friend, get requests', 'Зовите друзей и получайте запросы'],
    text: [
      'Your friend starts with 300 bonus requests, and you receive a share of every plan that they buy.',
      'Друг начнёт с 300 бонусных запросов, а вам достанется доля от каждого его тарифа.',
    ],
    hue: 350,
  },
  {
    slug: 'dark-mode',
    date: '2026-09-18',
    title: ['Easier on the eyes at night', 'Ночью глазам легче'],
    text: [
      'Dark mode now covers every page, code included. Switch it in the header; your choice is remembered.',
      'Тёмная тема теперь на каждой странице, включая код. Переключатель в шапке, выбор запомнится.',
    ],
    hue: 232,
  },
];

function escapeXml(text: string): string {
  // The ampersand has to come first. Otherwise the & of a fresh &lt; would be escaped again and
  // give &amp;lt;.
  return text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('"', '&quot;');
}

/** Draws hills under a sun. Each cover has another hue, another position of the sun, and other hills. */
function drawCover({ hue, slug }: NewsItem): string {
  // Never -1 here, because the item comes from `findItem`, which takes it from the same list.
  const place = NEWS.findIndex((item) => item.slug === slug);
  // The remainders spread the suns but keep them inside the 960 by 540 picture: x stays within 180
  // to 779 and y within 130 to 239, which leaves room for the halo's radius of 74. Index 4 gives x
  // = 180 + 692 % 600 = 272 and y = 130 + 268 % 110 = 178.
  const sunX = 180 + ((place * 173) % 600);
  const sunY = 130 + ((place * 67) % 110);
  // Draws one wavy ridge from the left edge to the right and fills everything below it. `top` is
  // the ridge's height at the left edge, and `shift` moves its curves sideways. With top 330 and
  // shift 28, the first curve ends at x = 534, and the ridge leaves the picture at y = 310.
  const hill = (top: number, shift: number, lightness: number) =>
    `<path fill="hsl(${hue} 62% ${lightness}%)" d="M0 ${top}C${180 + shift} ${top - 110} ${330 + shift} ${top + 90} ${520 + shift / 2} ${top}S${820 - shift} ${top - 90} 960 ${top - 20}V540H0Z"/>`;
  // Later shapes cover earlier ones, so the order runs from back to front: sky, sun, then three
  // hills, each lower and darker than the one before. The sky's second hue wraps around the colour
  // circle, so hue 350 ends at 30.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 960 540">
<linearGradient id="sky" x2="0" y2="1"><stop stop-color="hsl(${hue} 78% 84%)"/><stop offset="1" stop-color="hsl(${(hue + 40) % 360} 85% 93%)"/></linearGradient>
<path fill="url(#sky)" d="M0 0h960v540H0z"/>
<circle cx="${sunX}" cy="${sunY}" r="74" fill="#fff" fill-opacity=".45"/><circle cx="${sunX}" cy="${sunY}" r="50" fill="#fff"/>
${hill(330, (place * 37) % 120, 72)}${hill(400, (place * 71) % 160, 58)}${hill(465, (place * 53) % 140, 44)}
</svg>`;
}

function findItem(slug: string): NewsItem {
  const item = NEWS.find((candidate) => candidate.slug === slug);
  // Throwing spares both callers a check for a missing item: neither the article nor its cover
  // gets drawn for an unknown slug.
  if (!item) throw new ServiceFailure(404, 'not_found');
  return item;
}

/** The route of the RSS feed. It isn't below /api, unlike those of the articles. */
export function feedRoutes() {
  return new Hono<ServiceEnv>().get('/rss.xml', (c) => {
    // Any language other than Russian falls back to English.
    const language = languageOf(c) === 'ru' ? 1 : 0;
    // A feed is read outside the site, so its links need the full origin. The article page can do
    // with paths that start at the root.
    const origin = originOf(c);
    // The titles and texts are escaped by hand, because a plain template string inserts them as
    // they are. The guid is marked as no permalink since it holds just the slug, which lets feed
    // readers recognise an item even if the origin changes.
    const items = NEWS.map(
      ({ slug, date, title, text }) => `<item>
<title>${escapeXml(title[language])}</title>
<link>${origin}/api/news/${slug}</link>
<guid isPermaLink="false">${slug}</guid>
<description>${escapeXml(text[language])}</description>
<enclosure url="${origin}/api/news/${slug}/cover.svg" type="image/svg+xml" length="0"/>
<pubDate>${new Date(date).toUTCString()}</pubDate>
</item>`,
    );
    // The XML declaration must be the very first thing in the document, so nothing, not even a
    // line break, may precede it.
    const feed = `<?xml version="1.0" encoding="UTF-8"?>
<rss version="2.0"><channel><title>Tavrin</title><link>${origin}</link><description>Tavrin</description>
${items.join('\n')}
</channel></rss>`;
    return c.body(feed, 200, { 'Content-Type': 'application/rss+xml; charset=utf-8' });
  });
}

/** Returns the routes of the news articles and their cover pictures. */
export function newsRoutes() {
  // The paths leave out /api, but the links in the feed and in the page contain it, so this app
  // has to be mounted below /api. A slug matches a single path segment, so the first route doesn't
  // catch requests for covers.
  return new Hono<ServiceEnv>()
    .get('/news/:slug', (c) => {
      const { slug, title, text } = findItem(c.req.param('slug'));
      const language = languageOf(c) === 'ru' ? 1 : 0;
      // The `html` tag escapes the inserted values itself. Calling `escapeXml` here as well would
      // show entities such as &amp; to the reader.
      return showPage(
        c,
        title[language],
        html`<img src="/api/news/${slug}/cover.svg" alt="" />
          <h1>${title[language]}</h1>
          <p>${text[language]}</p>
          <p><a href="/">Tavrin</a></p>`,
      );
    })
    .get('/news/:slug/cover.svg', (c) => c.body(drawCover(findItem(c.req.param('slug'))), 200, PICTURE_HEADERS));
}
