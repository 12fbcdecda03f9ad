// What the browser keeps for these pages. In another site's frame, and in some private windows, it refuses: then the
// page remembers by itself, for as long as it lives.

export interface PageStorage {
  getItem(key: string): string | null;
  /** Never fails. What the browser has no room for is kept by the page. */
  setItem(key: string, value: string): void;
  removeItem(key: string): void;
  /** Null where nothing is, too. What can't be read is dropped: it would fail at every visit. */
  readJson(key: string): unknown;
  keys(): string[];
}

export function createPageStorage(browserStorage: () => Storage): PageStorage {
  const kept = new Map<string, string>();

  /** Even naming a forbidden storage throws, and while pages are rendered ahead there is none. */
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

/** Outlives the page. */
export const localStore = createPageStorage(() => localStorage);

/** Lives as long as its tab. */
export const sessionStore = createPageStorage(() => sessionStorage);
