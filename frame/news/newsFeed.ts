// Loads the service's news from the RSS feed of its site.
import { appConfig } from '~/foundation/config/appConfig';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { fetchText } from '~/foundation/http/fetchText';
import { nativeBridge } from '~/foundation/native/nativeBridge';

/** One article of the service's news. */
export interface NewsItem {
  title: string;
  link: string;
  enclosure?: { url: string };
  /** Plain text. */
  content: string;
  pubDate?: string;
}

/** Returns the news of the service. In the phone app, `language` decides from which of its sites they come. */
export async function loadNews(language: string): Promise<NewsItem[]> {
  return parseNews(await (isNativePlatform() ? fetchFromPhone(language) : fetchText(feedOf(appConfig.SITE_URL))));
}

const feedOf = (site: string) => `${site}/rss.xml`;

/**
 * Requests the feed through the phone's native code, because pages in the phone app have another origin than
 * the news sites.
 */
async function fetchFromPhone(language: string): Promise<string> {
  const isDomestic = appConfig.CIS_LANGUAGES.includes(language);
  const { data } = isDomestic
    ? await nativeBridge().http.get(feedOf(appConfig.NEWS_SITE_URL_DOMESTIC))
    : await nativeBridge().http.get(feedOf(appConfig.NEWS_SITE_URL_INTERNATIONAL), {
        headers: { 'Accept-Language': 'en-US,en;q=0.9' },
      });
  if (typeof data !== 'string') throw new Error('Native HTTP response is not a string');
  return data;
}

/** Returns the items of an RSS feed. Throws if the text is no RSS feed. */
export function parseNews(xml: string): NewsItem[] {
  const feed = new DOMParser().parseFromString(xml.trim(), 'text/xml');
  const channel = feed.querySelector('rss > channel');
  if (!channel || feed.querySelector('parsererror')) throw new Error('The news feed is not an RSS document');
  return [...channel.querySelectorAll(':scope > item')].map(readItem);
}

function readItem(item: Element): NewsItem {
  const textOf = (tag: string) => [...item.children].find((child) => child.tagName === tag)?.textContent?.trim() ?? '';
  const picture = item.querySelector(':scope > enclosure')?.getAttribute('url');
  return {
    title: textOf('title'),
    link: textOf('link'),
    enclosure: picture ? { url: picture } : undefined,
    content: toPlainText(textOf('description') || textOf('content:encoded')),
    pubDate: textOf('pubDate') || undefined,
  };
}

/** Converts HTML to plain text. A parsed document that is never shown runs no scripts and loads no pictures. */
function toPlainText(html: string): string {
  const spaced = html.replace(/<(?:br|\/p|\/div|\/li|\/h\d)\b/gi, ' $&');
  const { body } = new DOMParser().parseFromString(spaced, 'text/html');
  for (const hidden of body.querySelectorAll('script, style')) hidden.remove();
  return (body.textContent ?? '').replace(/\s+/g, ' ').trim();
}
