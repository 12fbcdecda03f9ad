// Brings the code that a page needs later. The build puts `loadCode` around every `import()` (see vite.config.ts).
// A browser remembers for the life of the page that an import has failed, that of any file below it included: no second
// try could help. So the files are fetched first, which can be tried as often as one likes, and imported once they are here.
import { sleep } from '~/foundation/format/sleep';

/** Part of the page hasn't come: its network is gone, or a new version has replaced the files. */
export class MissingCode extends Error {
  override readonly name = 'MissingCode';

  constructor(
    file: string,
    /** Trying again won't help, only loading the page anew. */
    readonly isGone: boolean,
  ) {
    super(`${file} hasn't arrived`);
  }
}

const runningFetches = new Map<string, Promise<void>>();

/** At first what the document itself names. */
const fetchedFiles = new Set(
  typeof document === 'undefined'
    ? []
    : Array.from(document.querySelectorAll<HTMLLinkElement>('link'), ({ href }) => new URL(href).pathname),
);

/** A browser says that it is online before anything gets through. */
export const BACK_ONLINE_DELAY_MS = 1000;

async function fetchWithRetry(address: string): Promise<Response | undefined> {
  const answer = await fetch(address).catch(() => undefined);
  if (answer || !navigator.onLine) return answer;
  await sleep(BACK_ONLINE_DELAY_MS);
  return fetch(address).catch(() => undefined);
}

async function fetchFile(address: string): Promise<void> {
  const answer = await fetchWithRetry(address);
  // Servers that know single pages only answer with one of them where nothing is left.
  const isPage = answer?.ok && answer.headers.get('Content-Type')?.startsWith('text/html');
  if (answer?.status === 404 || isPage) throw new MissingCode(address, true);
  const content = answer?.ok && (await answer.arrayBuffer().catch(() => undefined));
  if (!content) throw new MissingCode(address, false);
  fetchedFiles.add(address);
}

export const isCodeFetched = (addresses: readonly string[]): boolean =>
  addresses.every((address) => fetchedFiles.has(address));

/** Fetches what isn't here yet, all at once. Nothing of it runs. */
export async function fetchCode(addresses: readonly string[]): Promise<void> {
  await Promise.all(
    addresses
      .filter((address) => !fetchedFiles.has(address))
      .map((address) => {
        const file = runningFetches.get(address) ?? fetchFile(address).finally(() => runningFetches.delete(address));
        runningFetches.set(address, file);
        return file;
      }),
  );
}

const styles = new Map<string, Promise<unknown>>();

function addStyles(address: string): Promise<unknown> {
  const known = styles.get(address);
  if (known || document.querySelector(`link[rel=stylesheet][href="${address}"]`)) return known ?? Promise.resolve();
  const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', href: address });
  const added = new Promise((resolve, reject) => {
    link.onload = resolve;
    link.onerror = () => {
      link.remove();
      styles.delete(address);
      reject(new MissingCode(address, false));
    };
  });
  styles.set(address, added);
  document.head.append(link);
  return added;
}

/** How browsers say that an import failed on its way. Everything else is a fault of the code. */
export const FAILED_IMPORT_MESSAGE = /dynamically imported module|importing a module script/i;

export async function loadCode<Module>(load: () => Promise<Module>, files: readonly string[] = []): Promise<Module> {
  const addresses = files.map((file) => `/${file}`);
  // What is being drawn goes first: a page may ask for a dozen parts in the middle of its first picture.
  if (!isCodeFetched(addresses)) await sleep(0);
  await fetchCode(addresses);
  await Promise.all(addresses.filter((address) => address.endsWith('.css')).map(addStyles));
  return load().catch((failure) => {
    if (failure instanceof TypeError && FAILED_IMPORT_MESSAGE.test(failure.message))
      throw new MissingCode(failure.message, true);
    throw failure;
  });
}
