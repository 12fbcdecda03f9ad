/**
 * Returns the index of the menu item that a key leads to. After the last item comes the first one. Returns undefined
 * for keys that have no meaning in a menu.
 */
export function nextItemIndex(key: string, current: number, count: number): number | undefined {
  switch (key) {
    case 'ArrowDown':
      return current + 1 < count ? current + 1 : 0;
    case 'ArrowUp':
      return current > 0 ? current - 1 : count - 1;
    case 'Home':
      return 0;
    case 'End':
      return count - 1;
    default:
      return undefined;
  }
}
