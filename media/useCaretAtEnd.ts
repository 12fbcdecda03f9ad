import { type RefObject, useEffect } from 'react';

/**
 * Moves the caret to the end of the text if the field appears with a text and has the focus. Browsers place it at the
 * beginning, so the user would write before the text. Call this after `useAutoFocus`, which sets the focus.
 */
export function useCaretAtEnd(field: RefObject<HTMLTextAreaElement | null>): void {
  useEffect(() => {
    const area = field.current;
    if (area && area === document.activeElement) area.setSelectionRange(area.value.length, area.value.length);
  }, [field]);
}
