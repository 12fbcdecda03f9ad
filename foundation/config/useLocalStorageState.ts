// React state that is also stored in the browser's local storage, as JSON.
import { useCallback, useEffect, useRef, useState } from 'react';
import { localStore } from '~/foundation/native/storage';
import { storageKeys } from './storageKeys';

type Change<Value> = Value | undefined | ((current: Value | undefined) => Value | undefined);

interface StorageChange {
  key: string;
  value: unknown;
}

/**
 * Returns the stored value and a function that changes it. The value is undefined until the component has mounted. If
 * nothing is stored, `initial` is used. With `listen`, the value also changes when other code calls
 * `storeAndNotifyListeners` for this key.
 */
export function useLocalStorageState<Value>(
  key: string,
  initial: Value,
  listen = false,
): [Value | undefined, (change: Change<Value>) => void] {
  const [value, setValue] = useState<Value>();
  const latest = useRef<Value>(undefined);

  const set = useCallback(
    (change: Change<Value>) => {
      const next = change instanceof Function ? change(latest.current) : change;
      latest.current = next;
      setValue(() => next);
      store(key, next);
    },
    [key],
  );

  // As text, because an initial value such as [] is a new object on every render, and the effect would run each time.
  const initialJson = JSON.stringify(initial);
  useEffect(() => set(() => read<Value>(key, initialJson)), [key, initialJson, set]);

  useEffect(() => {
    if (!listen) return;
    const follow = (event: Event) => {
      const change = (event as CustomEvent<StorageChange>).detail;
      if (change.key === key) set(() => change.value as Value | undefined);
    };
    window.addEventListener(storageKeys.CHANGE_EVENT, follow);
    return () => window.removeEventListener(storageKeys.CHANGE_EVENT, follow);
  }, [key, listen, set]);

  return [value, set];
}

/** Stores a value and passes it to all components that listen for its key. */
export function storeAndNotifyListeners(key: string, value: unknown): void {
  store(key, value);
  const detail: StorageChange = { key, value };
  window.dispatchEvent(new CustomEvent(storageKeys.CHANGE_EVENT, { detail }));
}

function read<Value>(key: string, initialJson: string | undefined): Value | undefined {
  const stored = localStore.readJson(key);
  const initial = initialJson === undefined ? undefined : JSON.parse(initialJson);
  // Other code may have stored a value of another type under this key.
  const isUsable = stored !== null && (initial === undefined || typeof stored === typeof initial);
  return isUsable ? (stored as Value) : initial;
}

function store(key: string, value: unknown): void {
  if (value !== undefined) localStore.setItem(key, JSON.stringify(value));
}
