/** Address of a file in the public folder. */
export function getAssetPath(fileName: string): string {
  return `/${fileName}`;
}
