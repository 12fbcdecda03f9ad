/** Address of a file in the public folder. */
export function getAssetPath(fileName: string): string {
  return `/${fileName}`;
}

export function openAssetInWindow(fileName: string, target = '_blank'): void {
  window.open(getAssetPath(fileName), target);
}
