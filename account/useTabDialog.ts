// The open state of a dialog in a profile tab. A hidden tab keeps its state, so without this hook an open dialog would
// appear again when the user returns to the tab.
import { useCallback, useEffect, useRef, useState } from 'react';

/** Works like `useState`, but closes the dialog when its tab is hidden, and doesn't open it in a hidden tab. */
export function useTabDialog(): [isOpen: boolean, setIsOpen: (isOpen: boolean) => void] {
  const [isOpen, setIsOpen] = useState(false);
  const isInView = useRef(false);

  // React cleans up effects when the tab is hidden, and runs them again when it is shown.
  useEffect(() => {
    isInView.current = true;
    return () => {
      isInView.current = false;
      setIsOpen(false);
    };
  }, []);

  return [isOpen, useCallback((wanted: boolean) => setIsOpen(wanted && isInView.current), [])];
}
