// Prepares the web page from an answer for its frame. The author of the page may want to attack the user. So the page's
// requests never carry the session, and the page learns only the origin of our address.
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { previewScript } from './previewScript';

/** Limits the length of the `data:` address that contains the page, because browsers don't open longer ones. */
const MAX_ADDRESS_LENGTH = 2 * 1024 * 1024;

/**
 * Stands before the HTML of each page, because browsers show a page without a doctype by the rules of the 1990s. If the
 * HTML has a doctype of its own, browsers ignore that second one.
 */
const DOCTYPE = '<!doctype html>';

/** Adds "https:" to addresses that begin with "//". They would take the scheme of the page's own address, `data:`. */
const withSchemes = (html: string) => html.replace(/((?:src|href)\s*=\s*["']?|url\(["']?)(?=\/\/)/gi, '$1https:');

function toAddress(html: string): string {
  const bytes = Array.from(new TextEncoder().encode(html), (byte) => String.fromCharCode(byte));
  return `data:text/html;charset=utf-8;base64,${btoa(bytes.join(''))}`;
}

/**
 * Returns the sites that a page names, except our own site, its subdomains and its parent domains, because requests to
 * them could carry the session.
 */
function findSites(html: string): string {
  const text = html
    .toLowerCase()
    // Google's style sheets for fonts load the fonts from another site.
    .replaceAll('https://fonts.googleapis.com', '$& https://fonts.gstatic.com')
    // Maps load their pictures from addresses such as "https://{s}.tile.example".
    .replace(/:\/\/\$?\{[^{}]*\}\./g, '://');
  const sites = new Set(text.match(/\b(http|ws)s?:\/\/[\w.-]*\w(:\d+)?/g));
  const own = `.${window.location.hostname}`;
  const isOurs = (site: string) => {
    const host = `.${site.split(/[/:]+/)[1]}`;
    return host.endsWith(own) || own.endsWith(host);
  };
  // Sites often deliver pictures from a subdomain.
  return [...sites].flatMap((site) => (isOurs(site) ? [] : [site, site.replace('//', '//*.')])).join(' ');
}

/**
 * Puts the page into a frame inside another page. The inner page can't lift what the outer one forbids: requests to
 * sites that aren't in `sites`, and opening another page, which could send any request.
 */
function wrapInSandbox(html: string, sandbox: string, sites: string): string {
  const policy = `default-src 'unsafe-inline' 'unsafe-eval' data: blob: ${sites}; frame-src 'none'; object-src 'none'`;
  // Without this base address, a link to a section of the page would lead out of the page.
  const page = `${DOCTYPE}<base href="about:srcdoc">${html}`.replaceAll('&', '&amp;').replaceAll('"', '&quot;');
  return `${DOCTYPE}<meta http-equiv="Content-Security-Policy" content="${policy}">
<style>body { margin: 0 } iframe { display: block; width: 100%; height: 100vh; border: 0 }</style>
<iframe title="HTML Preview" sandbox="${sandbox}" srcdoc="${page}"></iframe>`;
}

/**
 * Returns the attributes of the iframe that shows the web page from an answer. Scripts never run in the phone app or in
 * very long pages.
 */
export function createPreviewProps(html: string, canRunScripts: boolean) {
  const sandbox = canRunScripts ? 'allow-scripts' : '';
  if (!isNativePlatform()) {
    const isCredentialless = 'credentialless' in HTMLIFrameElement.prototype;
    const page = previewScript + withSchemes(html);
    const src = toAddress(isCredentialless ? DOCTYPE + page : wrapInSandbox(page, sandbox, findSites(page)));
    if (src.length < MAX_ADDRESS_LENGTH) return { sandbox, src, credentialless: isCredentialless };
  }
  // Shows the page without scripts. This is for the phone app, where the native side answers calls from any frame, and
  // for pages that are too long for an address.
  return { sandbox: '', srcDoc: wrapInSandbox(html, '', '') };
}
