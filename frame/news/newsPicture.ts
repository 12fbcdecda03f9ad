// Decides which address from the news feed can be shown as a picture.
import { appConfig } from '~/foundation/config/appConfig';
import { parseUrl, safeImageSource } from '~/foundation/format/safeHref';

const PICTURE_PATH = /\.(?:avif|gif|jpe?g|png|svg|webp)$/i;

/**
 * Returns the address if it is safe, otherwise undefined. An address of our own site must end like a picture's, because
 * the browser requests a picture with the user's session and without a click. Some of the service's GET requests change
 * data: for example, `/api/user/leave-user` removes the user from their business plan.
 */
export function safeNewsPicture(address: unknown): string | undefined {
  const source = safeImageSource(address);
  const url = source && parseUrl(new URL(source, appConfig.SITE_URL).href);
  if (!url) return undefined;
  const isOwnSite = url.hostname === parseUrl(appConfig.SITE_URL)?.hostname;
  return isOwnSite && !PICTURE_PATH.test(url.pathname) ? undefined : source;
}
