/** Which item of a menu a key leads to, round and round; undefined for keys that mean nothing to a menu. */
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
