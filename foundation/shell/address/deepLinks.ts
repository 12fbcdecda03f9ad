import { parseUrl } from '~/foundation/format/safeHref';

const APP_SCHEME = 'ru.tavrinbot.app://';
const APP_PATH_PREFIX = '/app/';
const SHARE_PATH_PREFIX = '/s/';

/**
 * Makes a path begin with exactly one slash, because "//name" would be the address of another site. Browsers read "\"
 * as "/" and skip whitespace.
 */
const toLocalPath = (path: string): string => path.replace(/^[/\\\s]*/, '/');

/**
 * Returns the route for a URL that the phone has opened with the application, or null if the text isn't a URL. The
 * URL's domain isn't checked.
 */
export function routeForOpenedAddress(address: string): string | null {
  if (address.startsWith(APP_SCHEME)) return toLocalPath(address.slice(APP_SCHEME.length));
  const url = parseUrl(address);
  if (!url) return null;

  const { pathname, search } = url;
  const sitePath = toLocalPath(pathname);
  const path = sitePath.startsWith(APP_PATH_PREFIX) ? toLocalPath(sitePath.slice(APP_PATH_PREFIX.length)) : sitePath;

  const shareToken = path.startsWith(SHARE_PATH_PREFIX) && path.split(SHARE_PATH_PREFIX).at(-1);
  return shareToken ? `/share?token=${shareToken}` : path + search;
}
