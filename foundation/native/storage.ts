// Local and session storage that never throw. Browsers block the storage in frames of other sites and in some private
// windows, and refuse new entries when it is full. Then the entries are kept in memory until the page is closed or
// reloaded.

/** The browser's local or session storage, with functions that never throw. */
export interface PageStorage {
  getItem(key: string): string | null;
  /** Never throws. When the browser's storage is blocked or full, the value is kept in memory. */
  setItem(key: string, value: string): void;
  removeItem(key: string): void;
  /** Returns null if there is no entry. Deletes an entry that isn't JSON, because reading it would always fail. */
  readJson(key: string): unknown;
  keys(): string[];
}

/**
 * Returns a storage that never throws, on top of the browser's local or session storage. If the browser refuses to
 * store a value, the value is kept in memory, and lost on a reload.
 */
export function createPageStorage(browserStorage: () => Storage): PageStorage {
  const kept = new Map<string, string>();

  /**
   * Returns the result of `use`, or undefined if `use` throws: while the page is pre-rendered, or when the browser's
   * storage is blocked or full. `browserStorage` is a function, because even reading `window.localStorage` throws if
   * the storage is blocked.
   */
  function ask<Answer>(use: (storage: Storage) => Answer): Answer | undefined {
    try {
      return use(browserStorage());
    } catch {
      return undefined;
    }
  }

  const storage: PageStorage = {
    getItem: (key) => kept.get(key) ?? ask((storage) => storage.getItem(key)) ?? null,
    setItem(key, value) {
      const isStored = ask((storage) => {
        storage.setItem(key, value);
        return true;
      });
      if (isStored) kept.delete(key);
      else kept.set(key, value);
    },
    removeItem(key) {
      kept.delete(key);
      ask((storage) => storage.removeItem(key));
    },
    readJson(key) {
      try {
        return JSON.parse(storage.getItem(key) ?? 'null');
      } catch (error) {
        console.error('Error retrieving the state', error);
        storage.removeItem(key);
        return null;
      }
    },
    keys: () => [...new Set([...kept.keys(), ...(ask((storage) => Object.keys(storage)) ?? [])])],
  };
  return storage;
}

/** Keeps entries after the browser tab is closed, and shares them with other browser tabs. */
export const localStore = createPageStorage(() => localStorage);

/** Keeps entries as long as the browser tab is open. */
export const sessionStore = createPageStorage(() => sessionStorage);
