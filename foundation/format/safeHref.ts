// Decides which addresses from outside (answers, feeds, shared chats, the service) may become a link or a picture.

const WEB_ADDRESS = /^https?:\/\/[^/\\]/i;
const OWN_PATH = /^\/(?![/\\])/;
const PICTURE_DATA = /^data:image\/(?:png|jpeg|gif|webp)[;,]/i;

/** Nothing for a text that is no address. The browsers of early 2023 have no `URL.canParse`. */
export function parseUrl(text: string): URL | undefined {
  try {
    return new URL(text);
  } catch {
    return undefined;
  }
}

/** The address when it leads to a web page or to a path of our own, otherwise nothing. */
export function safeHref(address: unknown): string | undefined {
  const text = readAddress(address);
  if (text === undefined) return undefined;
  if (OWN_PATH.test(text)) return text;
  return WEB_ADDRESS.test(text) && parseUrl(text) ? text : undefined;
}

/** Like safeHref, and also pictures that the page holds itself. SVG is left out: it can carry script. */
export function safeImageSource(address: unknown): string | undefined {
  const text = readAddress(address);
  if (text === undefined) return undefined;
  return /^blob:/i.test(text) || PICTURE_DATA.test(text) ? text : safeHref(text);
}

function readAddress(address: unknown): string | undefined {
  if (typeof address !== 'string') return undefined;
  const text = address.trim();
  // Browsers drop tabs and line breaks inside an address, so what we test would not be what they open.
  // biome-ignore lint/suspicious/noControlCharactersInRegex: control characters are what we look for
  return text === '' || /[\u0000-\u001f\u007f]/.test(text) ? undefined : text;
}
