// Decides which addresses from outside (answers, feeds, shared chats, the service) can become a link or a picture.

const WEB_ADDRESS = /^https?:\/\/[^/\\]/i;
const OWN_PATH = /^\/(?![/\\])/;
const PICTURE_DATA = /^data:image\/(?:png|jpeg|gif|webp)[;,]/i;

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

/**
 * Works like `safeHref`, and also accepts the `blob:` and `data:` addresses of pictures that the page holds in memory.
 * Rejects SVG data, because SVG can contain a script.
 */
export function safeImageSource(address: unknown): string | undefined {
  const text = readAddress(address);
  if (text === undefined) return undefined;
  return /^blob:/i.test(text) || PICTURE_DATA.test(text) ? text : safeHref(text);
}

function readAddress(address: unknown): string | undefined {
  if (typeof address !== 'string') return undefined;
  const text = address.trim();
  // Browsers remove tabs and line breaks from an address, so they would open another address than the one that we
  // check.
  // biome-ignore lint/suspicious/noControlCharactersInRegex: control characters are what we look for
  return text === '' || /[\u0000-\u001f\u007f]/.test(text) ? undefined : text;
}
