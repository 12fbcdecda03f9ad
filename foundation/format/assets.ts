/** Returns the address of a file in the folder `public`. */
export function getAssetPath(fileName: string): string {
  return `/${fileName}`;
}
