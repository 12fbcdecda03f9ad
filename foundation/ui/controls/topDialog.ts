// Which dialog lies on top of the others. Escape reaches every open dialog and is meant for that one alone.
import { useCallback, useLayoutEffect, useState } from 'react';

const openDialogs: symbol[] = [];

export function useIsTopDialog(isOpen: boolean): () => boolean {
  const [id] = useState(() => Symbol());

  useLayoutEffect(() => {
    if (!isOpen) return;
    openDialogs.push(id);
    return () => {
      // The key press that closed this dialog may still be on its way to the one below.
      setTimeout(() => openDialogs.splice(openDialogs.indexOf(id), 1));
    };
  }, [isOpen, id]);

  return useCallback(() => openDialogs.at(-1) === id, [id]);
}
