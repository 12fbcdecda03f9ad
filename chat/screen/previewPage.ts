// How an answer's web page gets into its frame. Whoever wrote it may be after the user: no request of it carries the
// session, and it learns no more of our address than the origin.
import { isNativePlatform } from '~/foundation/config/platformInfo';

/** Longer addresses lead nowhere. */
const MAX_ADDRESS_LENGTH = 2 * 1024 * 1024;

/** In a frame without a doctype a page would be drawn as in the last century. Of two, the first one counts. */
const DOCTYPE = '<!doctype html>';

/** At such an address browsers lack this one, and many pages name what they list by it. */
const NAMES = '<script>crypto.randomUUID ??= () => URL.createObjectURL(new Blob()).slice(-36)</script>';

/** An address without a scheme takes that of its page, and ours has none that leads anywhere. */
const withSchemes = (html: string) => html.replace(/((?:src|href)\s*=\s*["']?|url\(["']?)(?=\/\/)/gi, '$1https:');

function toAddress(html: string): string {
  const bytes = Array.from(new TextEncoder().encode(html), (byte) => String.fromCharCode(byte));
  return `data:text/html;charset=utf-8;base64,${btoa(bytes.join(''))}`;
}

/** The sites that a page names, but for ours and those around it: there the session would go along. */
function findSites(html: string): string {
  const text = html
    .toLowerCase()
    // The style sheets of Google's fonts lead to another site of theirs.
    .replaceAll('https://fonts.googleapis.com', '$& https://fonts.gstatic.com')
    // A map's parts come from "https://{s}.tile.example".
    .replace(/:\/\/\$?\{[^{}]*\}\./g, '://');
  const sites = new Set(text.match(/\b(http|ws)s?:\/\/[\w.-]*\w(:\d+)?/g));
  const own = `.${window.location.hostname}`;
  const isOurs = (site: string) => {
    const host = `.${site.split(/[/:]+/)[1]}`;
    return host.endsWith(own) || own.endsWith(host);
  };
  // Pictures often lie on a host within the one that is asked for them.
  return [...sites].flatMap((site) => (isOurs(site) ? [] : [site, site.replace('//', '//*.')])).join(' ');
}

/**
 * A page in which the other one is a frame. What it forbids, the inner one can't allow itself: requests to any site that
 * isn't named here, and leaving for another page, which would be free to ask for anything.
 */
function wrapInSandbox(html: string, sandbox: string, sites: string): string {
  const policy = `default-src 'unsafe-inline' 'unsafe-eval' data: blob: ${sites}; frame-src 'none'; object-src 'none'`;
  // Without a base of its own, a link to a place in the page would lead out of it.
  const page = `${DOCTYPE}<base href="about:srcdoc">${html}`.replaceAll('&', '&amp;').replaceAll('"', '&quot;');
  return `${DOCTYPE}<meta http-equiv="Content-Security-Policy" content="${policy}">
<style>body { margin: 0 } iframe { display: block; width: 100%; height: 100vh; border: 0 }</style>
<iframe title="HTML Preview" sandbox="${sandbox}" srcdoc="${page}"></iframe>`;
}

/** The frame's attributes. */
export function createPreviewProps(html: string, canRunScripts: boolean) {
  const sandbox = canRunScripts ? 'allow-scripts' : '';
  if (!isNativePlatform()) {
    const isCredentialless = 'credentialless' in HTMLIFrameElement.prototype;
    const page = NAMES + withSchemes(html);
    const src = toAddress(isCredentialless ? DOCTYPE + page : wrapInSandbox(page, sandbox, findSites(page)));
    if (src.length < MAX_ADDRESS_LENGTH) return { sandbox, src, credentialless: isCredentialless };
  }
  // In the phone application the native side answers any frame.
  return { sandbox: '', srcDoc: wrapInSandbox(html, '', '') };
}
