// How an answer's web page gets into its frame. Whoever wrote it may be after the user: no request of it carries the
// session, and it learns no more of our address than the origin.
import { isNativePlatform } from '~/foundation/config/platformInfo';

/** Longer addresses lead nowhere. */
const MAX_ADDRESS_LENGTH = 2 * 1024 * 1024;

/** In a frame without a doctype a page would be drawn as in the last century. Of two, the first one counts. */
const DOCTYPE = '<!doctype html>';

function toAddress(html: string): string {
  const bytes = Array.from(new TextEncoder().encode(html), (byte) => String.fromCharCode(byte));
  return `data:text/html;charset=utf-8;base64,${btoa(bytes.join(''))}`;
}

/** The sites that a page names, but for ours: there the session would go along. */
function findSites(html: string): string {
  // The style sheets of Google's fonts lead to another site of theirs.
  const text = html.toLowerCase().replaceAll('https://fonts.googleapis.com', '$& https://fonts.gstatic.com');
  const sites = new Set(text.match(/\b(http|ws)s?:\/\/[\w.-]*\w(:\d+)?/g));
  const isOurs = (site: string) => `.${site.split(/[/:]+/)[1]}`.endsWith(`.${window.location.hostname}`);
  return [...sites].filter((site) => !isOurs(site)).join(' ');
}

/**
 * A page in which the other one is a frame. What it forbids, the inner one can't allow itself: requests to any site that
 * isn't named here, and leaving for another page, which would be free to ask for anything.
 */
function fence(html: string, sandbox: string, sites: string): string {
  const policy = `default-src 'unsafe-inline' 'unsafe-eval' data: blob: ${sites}; frame-src 'none'; object-src 'none'`;
  // Without a base of its own, a link to a place in the page would lead out of it.
  const page = `${DOCTYPE}<base href="about:srcdoc">${html}`.replaceAll('&', '&amp;').replaceAll('"', '&quot;');
  return `${DOCTYPE}<meta http-equiv="Content-Security-Policy" content="${policy}">
<style>body { margin: 0 } iframe { display: block; width: 100%; height: 100vh; border: 0 }</style>
<iframe title="HTML Preview" sandbox="${sandbox}" srcdoc="${page}"></iframe>`;
}

/** The frame's attributes. */
export function framePage(html: string, mayRun: boolean) {
  const sandbox = mayRun ? 'allow-scripts' : '';
  if (!isNativePlatform()) {
    const isCredentialless = 'credentialless' in HTMLIFrameElement.prototype;
    const src = toAddress(isCredentialless ? DOCTYPE + html : fence(html, sandbox, findSites(html)));
    if (src.length < MAX_ADDRESS_LENGTH) return { sandbox, src, credentialless: isCredentialless };
  }
  // In the phone application the native side answers any frame.
  return { sandbox: '', srcDoc: fence(html, '', '') };
}
