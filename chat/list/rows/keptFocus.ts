// Keeps the keyboard's place in the list of chats: what was pressed there goes with its row, or while the row is saved.
interface Place {
  /** With all that stands above the rows. */
  frame: Element | null;
  list: HTMLElement;
  element: Element;
  rowKey: string;
  position: number;
}

let place: Place | undefined;

export function rememberFocus(list: HTMLElement, element: Element): void {
  const row = element.closest<HTMLElement>('[data-row]');
  const frame = list.closest('[data-chat-list]');
  place = row ? { frame, list, element, rowKey: row.dataset.row ?? '', position: Number(row.ariaPosInSet) } : undefined;
}

/** A menu or a dialog gives the focus back, anything else takes it. */
export function releaseFocus(next: Element | null): void {
  if (!next?.closest('[role="menu"], [role="dialog"]')) place = undefined;
}

/**
 * When what had the focus is gone: to its row, else to the one that stands in the row's place now. The last row takes the
 * list along; then to the way to a new chat, right above it.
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
  // A row that moves away takes along only those who find their way by the focus.
  target?.focus({ preventScroll: true });
  if (target?.matches(':focus-visible')) target.scrollIntoView({ block: 'nearest' });
}

/** Until the returned function is called. */
export function keepFocusIn(list: HTMLElement): () => void {
  const observer = new MutationObserver(restoreFocus);
  observer.observe(list, { childList: true, subtree: true });
  return () => observer.disconnect();
}
