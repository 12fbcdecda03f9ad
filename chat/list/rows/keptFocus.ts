// Keeps the keyboard focus in the chat list when the focused element disappears. This happens when its row is deleted,
// or when a loading sign replaces the buttons of the row.
interface Place {
  /** The element around the rows and the buttons above them. If no row is left, a link in it gets the focus. */
  frame: Element | null;
  list: HTMLElement;
  element: Element;
  rowKey: string;
  position: number;
}

let place: Place | undefined;

/** Remembers the focused element and its row, so that `restoreFocus` finds the place again. */
export function rememberFocus(list: HTMLElement, element: Element): void {
  const row = element.closest<HTMLElement>('[data-row]');
  const frame = list.closest('[data-chat-list]');
  place = row ? { frame, list, element, rowKey: row.dataset.row ?? '', position: Number(row.ariaPosInSet) } : undefined;
}

/** Forgets the focused row when the focus moves on. Menus and dialogs don't count, because they return the focus. */
export function forgetFocus(next: Element | null): void {
  if (!next?.closest('[role="menu"], [role="dialog"]')) place = undefined;
}

/**
 * Restores the focus after the focused element has disappeared. The focus goes to the same row, otherwise to the row
 * that is now at its position, or else to the last row. If the list has no rows left, the focus goes to a link above
 * the list, which opens a new chat or the form for a new assistant.
 */
export function restoreFocus(): void {
  if (!place || place.element.isConnected || document.activeElement !== document.body) return;
  const { frame, list, rowKey, position } = place;
  const rows = list.isConnected ? [...list.querySelectorAll<HTMLElement>('[data-row]')] : [];
  const row =
    rows.find(({ dataset }) => dataset.row === rowKey) ??
    rows.find(({ ariaPosInSet }) => Number(ariaPosInSet) === position) ??
    rows.at(-1);
  const target = row
    ? row.querySelector<HTMLElement>('a, button')
    : [...(frame?.querySelectorAll<HTMLElement>('a[data-closes-drawer]') ?? [])].at(-1);
  // Scrolls to the row only for keyboard users, who need to see the focus. For all others, the list must not move.
  target?.focus({ preventScroll: true });
  if (target?.matches(':focus-visible')) target.scrollIntoView({ block: 'nearest' });
}

/**
 * Watches the list, and restores the focus when a change has removed the focused element. Returns a function that stops
 * this.
 */
export function keepFocusIn(list: HTMLElement): () => void {
  const observer = new MutationObserver(restoreFocus);
  observer.observe(list, { childList: true, subtree: true });
  return () => observer.disconnect();
}
