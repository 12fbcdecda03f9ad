// Loads the code that a page needs later. The build puts `loadCode` around every `import()` (see vite.config.ts). If a
// file can't be loaded during an `import()`, the browser remembers the failure until the page is reloaded, and a retry
// can't help. So the client first fetches the files, which can be retried, and then imports them.
import { sleep } from '~/foundation/format/sleep';

/** A code file couldn't be loaded: the device is offline, or a new version has replaced the files. */
export class MissingCode extends Error {
  override readonly name = 'MissingCode';

  constructor(
    file: string,
    /** True if only a reload of the page can help, not a retry. */
    readonly isGone: boolean,
  ) {
    super(`${file} hasn't arrived`);
  }
}

const runningFetches = new Map<string, Promise<void>>();

/** The files that the browser has already. At first, these are the files in the `<link>` elements of the page. */
const fetchedFiles = new Set(
  typeof document === 'undefined'
    ? []
    : Array.from(document.querySelectorAll<HTMLLinkElement>('link'), ({ href }) => new URL(href).pathname),
);

/** Delays a retry, because a browser reports that it is online before requests get through. */
export const BACK_ONLINE_DELAY_MS = 1000;

async function fetchWithRetry(address: string): Promise<Response | undefined> {
  const answer = await fetch(address).catch(() => undefined);
  if (answer || !navigator.onLine) return answer;
  await sleep(BACK_ONLINE_DELAY_MS);
  return fetch(address).catch(() => undefined);
}

async function fetchFile(address: string): Promise<void> {
  const answer = await fetchWithRetry(address);
  // If a file no longer exists, servers of single-page applications respond with an HTML page instead of a 404.
  const isPage = answer?.ok && answer.headers.get('Content-Type')?.startsWith('text/html');
  if (answer?.status === 404 || isPage) throw new MissingCode(address, true);
  const content = answer?.ok && (await answer.arrayBuffer().catch(() => undefined));
  if (!content) throw new MissingCode(address, false);
  fetchedFiles.add(address);
}

export const isCodeFetched = (addresses: readonly string[]): boolean =>
  addresses.every((address) => fetchedFiles.has(address));

/** Fetches those of the files that the browser doesn't have yet, in parallel, without running them. */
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

/** Matches the messages of browsers about an import that couldn't be loaded. Any other error is a fault in the code. */
export const FAILED_IMPORT_MESSAGE = /dynamically imported module|importing a module script/i;

/** Fetches the files of an `import()`, then runs the import. Rejects with `MissingCode` if a file can't be loaded. */
export async function loadCode<Module>(load: () => Promise<Module>, files: readonly string[] = []): Promise<Module> {
  const addresses = files.map((file) => `/${file}`);
  // Lets the browser draw first, because a page may request a dozen files during its first render.
  if (!isCodeFetched(addresses)) await sleep(0);
  await fetchCode(addresses);
  await Promise.all(addresses.filter((address) => address.endsWith('.css')).map(addStyles));
  return load().catch((failure) => {
    if (failure instanceof TypeError && FAILED_IMPORT_MESSAGE.test(failure.message))
      throw new MissingCode(failure.message, true);
    throw failure;
  });
}
