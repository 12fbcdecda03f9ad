// Which dialogs are open: they lie over each other, and those that nobody asked for wait until there are none.
import { useEffect, useEffectEvent, useId, useState } from 'react';
import { create } from 'zustand';

/** By their ids, the topmost last. */
const openDialogs = create<string[]>(() => []);

/** Of dialogs that lie over each other Escape closes only the one on top. */
export function useIsOnTop(isOpen: boolean): boolean {
  const id = useId();
  useEffect(() => {
    if (!isOpen) return;
    openDialogs.setState((ids) => [...ids, id], true);
    return () => openDialogs.setState((ids) => ids.filter((other) => other !== id), true);
  }, [isOpen, id]);
  return openDialogs((ids) => ids.at(-1) === id);
}

export const useIsAnyDialogOpen = (): boolean => openDialogs((ids) => ids.length > 0);

/** For a dialog that nobody asked for: it opens once it is due, and never over another one. */
export function useSelfOpening(isDue: boolean, onOpen?: () => void) {
  const id = useId();
  const [isOpen, setIsOpen] = useState(false);
  const [wasOpened, setWasOpened] = useState(false);
  const isOtherOpen = useIsAnyDialogOpen();

  const open = useEffectEvent(() => {
    // Of several that are due at the same moment the first one gets the place.
    if (wasOpened || openDialogs.getState().length > 0) return;
    openDialogs.setState([id], true);
    setIsOpen(true);
    setWasOpened(true);
    onOpen?.();
  });

  useEffect(() => {
    if (isDue && !isOtherOpen) open();
  }, [isDue, isOtherOpen]);

  useEffect(() => {
    if (!isOpen) return;
    return () => openDialogs.setState((ids) => ids.filter((other) => other !== id), true);
  }, [isOpen, id]);

  /** From its opening on the dialog stays mounted, so that it can fade out. */
  return { isOpen, wasOpened, close: () => setIsOpen(false) };
}
