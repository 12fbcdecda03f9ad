// Serves the built client: its files, its pre-rendered pages, and one HTML file for all other routes.
import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { extname, join, relative, sep } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, gzip, constants as zlib } from 'node:zlib';
import { type Context, Hono } from 'hono';

const FALLBACK_PAGES = ['/__spa-fallback.html', '/index.html'];
/** Files that browsers can cache forever, because their names change with their content. */
const LASTING = /^\/(assets|locales)\//;
/**
 * Paths of files. A missing file must give status 404 and not the HTML file, which the browser would try to run as a
 * script. Paths below /s/ contain the tokens of shared chats, which can look like file names.
 */
const FILE = /^\/(?!s\/).*\.\w+$/;

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.webmanifest': 'application/manifest+json',
  '.txt': 'text/plain; charset=utf-8',
  '.xml': 'application/xml',
  '.data': 'text/x-script',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.mp4': 'video/mp4',
  '.pdf': 'application/pdf',
};

/**
 * Matches the URL of the free chat for partners, the only page that every website may show in a frame. Only the first
 * `source` in the query counts, as in the client.
 */
const MADE_FOR_FRAMES = /^\/free-chat\/?\?((?!source)\w+=[^&]*&)*source=iframe(&|$)/;

const framersOf = ({ pathname, search }: URL): string =>
  MADE_FOR_FRAMES.test(pathname + search) ? '*' : "'self' https://web.telegram.org";

const COMPRESSIBLE = /^text\/|json|xml|svg/;

type Encoding = 'br' | 'gzip' | 'identity';

const ENCODERS: Record<Encoding, (content: Buffer) => Promise<Buffer>> = {
  br: (content) => promisify(brotliCompress)(content, { params: { [zlib.BROTLI_PARAM_QUALITY]: 9 } }),
  gzip: (content) => promisify(gzip)(content, { level: 9 }),
  identity: async (content) => content,
};

function encodingFor(c: Context, type: string): Encoding {
  const accepted = c.req.header('accept-encoding') ?? '';
  if (!COMPRESSIBLE.test(type)) return 'identity';
  if (/\bbr\b/.test(accepted)) return 'br';
  return /\bgzip\b/.test(accepted) ? 'gzip' : 'identity';
}

/** Returns a Hono app that sends the files of the built client. */
export function serveClientFiles(folder: string): Hono {
  // Reads all files at the start, because open pages still need them when a new build has replaced the folder.
  const files = new Map(
    readdirSync(folder, { recursive: true, withFileTypes: true })
      .filter((entry) => entry.isFile())
      .map((entry) => join(entry.parentPath, entry.name))
      .map((file) => [`/${relative(folder, file).split(sep).join('/')}`, readFileSync(file)]),
  );
  const fallback = FALLBACK_PAGES.find((page) => files.has(page));
  const contents = new Map<string, Promise<{ content: Buffer; tag: string }>>();

  async function encode(file: Buffer, encoding: Encoding) {
    const content = await ENCODERS[encoding](file);
    const digest = createHash('sha256').update(content).digest('base64url').slice(0, 22);
    return { content, tag: `"${digest}"` };
  }

  /** Compresses each file only once. */
  function encodeOnce(name: string, file: Buffer, encoding: Encoding) {
    const key = `${encoding} ${name}`;
    const known = contents.get(key) ?? encode(file, encoding);
    contents.set(key, known);
    return known;
  }

  function findName(path: string): string | undefined {
    const page = `${path.replace(/\/$/, '')}/index.html`;
    const name = [path, page].find((candidate) => files.has(candidate));
    return name ?? (FILE.test(path) || LASTING.test(path) ? undefined : fallback);
  }

  return new Hono().get('*', async (c) => {
    const name = findName(c.req.path);
    const file = name && files.get(name);
    if (!file) return c.text('Not found', 404);
    const type = TYPES[extname(name)] ?? 'application/octet-stream';
    const encoding = encodingFor(c, type);
    const { content, tag } = await encodeOnce(name, file, encoding);
    const headers: Record<string, string> = {
      'Content-Type': type,
      'Cache-Control': LASTING.test(name) ? 'public, max-age=31536000, immutable' : 'no-cache',
      'Content-Security-Policy': `frame-ancestors ${framersOf(new URL(c.req.url))}`,
      // If another website opens our page in a new browser tab, this header prevents that website from loading a fake
      // page there later. Our page can still control the browser tabs that it opens itself.
      'Cross-Origin-Opener-Policy': 'same-origin-allow-popups',
      'X-Content-Type-Options': 'nosniff',
      ETag: tag,
      Vary: 'Accept-Encoding',
    };
    if (c.req.header('if-none-match') === tag) return c.body(null, 304, headers);
    if (encoding !== 'identity') headers['Content-Encoding'] = encoding;
    return c.body(new Uint8Array(content), 200, headers);
  });
}
