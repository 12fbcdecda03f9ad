// Decides which addresses from outside (answers, feeds, shared chats, the service) can become a link or a picture.
import { appConfig } from '~/foundation/config/appConfig';

const WEB_ADDRESS = /^https?:\/\/[^/\\]/i;
const OWN_PATH = /^\/(?![/\\])/;
const PICTURE_DATA = /^data:image\/(?:png|jpeg|gif|webp)[;,]/i;
/** Matches a path that ends with the name of a file, a number or a long id. */
const FILE_PATH = /\.\w+$|\/(?:\d+|(?=[\w-]*\d)[\w-]{16,})$/;

/**
 * Returns the text as a `URL`, or undefined if it isn't an address. The browsers of early 2023 have no `URL.canParse`.
 */
export function parseUrl(text: string): URL | undefined {
  try {
    return new URL(text);
  } catch {
    return undefined;
  }
}

/** Returns the address if it leads to a web page or to a path of our own site, otherwise undefined. */
export function safeHref(address: unknown): string | undefined {
  const text = readAddress(address);
  if (text === undefined) return undefined;
  if (OWN_PATH.test(text)) return text;
  return WEB_ADDRESS.test(text) && parseUrl(text) ? text : undefined;
}

/** Returns true if the address leads to a site of the service. A request to it can carry the user's session. */
export function isOwnSite(address: string): boolean {
  const { SITE_URL, NEWS_SITE_URL_DOMESTIC, NEWS_SITE_URL_INTERNATIONAL } = appConfig;
  const sites = [SITE_URL, NEWS_SITE_URL_DOMESTIC, NEWS_SITE_URL_INTERNATIONAL];
  const host = parseUrl(address)?.hostname;
  return OWN_PATH.test(address) || sites.some((site) => parseUrl(site)?.hostname === host);
}

/**
 * Works like `safeHref`, and also accepts the `blob:` and `data:` addresses of pictures that the page holds in memory.
 * Rejects SVG data, because SVG can contain a script. Also rejects addresses of the service that aren't a file's,
 * because browsers request a picture without a click, and some of the service's GET requests change data. For example,
 * `/api/user/leave-user` removes the user from their business plan.
 */
export function safeImageSource(address: unknown): string | undefined {
  const text = readAddress(address);
  if (text === undefined) return undefined;
  if (/^blob:/i.test(text) || PICTURE_DATA.test(text)) return text;
  const link = safeHref(text);
  if (!link || !isOwnSite(link)) return link;
  return FILE_PATH.test(new URL(link, 'https://service').pathname) ? link : undefined;
}

function readAddress(address: unknown): string | undefined {
  if (typeof address !== 'string') return undefined;
  const text = address.trim();
  // Browsers remove tabs and line breaks from an address, so they would open another address than the one that we
  // check.
  // biome-ignore lint/suspicious/noControlCharactersInRegex: control characters are what we look for
  return text === '' || /[\u0000-\u001f\u007f]/.test(text) ? undefined : text;
}
