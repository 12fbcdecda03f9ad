// A tab keeps its state while another one is shown. A dialog isn't part of that: it would pop up on a later visit.
import { useCallback, useEffect, useRef, useState } from 'react';

/** Whether a dialog of a tab is open. It closes with its tab, and doesn't open while nobody sees that. */
export function useTabDialog(): [isOpen: boolean, setIsOpen: (isOpen: boolean) => void] {
  const [isOpen, setIsOpen] = useState(false);
  const isInView = useRef(false);

  // Effects end when the tab is hidden, and begin anew when it is shown again.
  useEffect(() => {
    isInView.current = true;
    return () => {
      isInView.current = false;
      setIsOpen(false);
    };
  }, []);

  return [isOpen, useCallback((wanted: boolean) => setIsOpen(wanted && isInView.current), [])];
}
