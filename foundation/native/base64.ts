/** A multiple of four signs: every piece but the last can be decoded by itself. */
const PIECE_LENGTH = 1 << 20;

/** Decodes piece by piece, since a whole application package as one binary text would need its size in memory again. */
export function decodeBase64(text: string): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(Math.ceil((text.length * 3) / 4));
  let filled = 0;
  let pending = '';
  for (let start = 0; start < text.length; start += PIECE_LENGTH) {
    // Android breaks the text into lines, which shifts the groups of four.
    const signs = pending + text.slice(start, start + PIECE_LENGTH).replace(/\s+/g, '');
    const isLast = start + PIECE_LENGTH >= text.length;
    const usable = isLast ? signs.length : signs.length - (signs.length % 4);
    const binary = atob(signs.slice(0, usable));
    for (let index = 0; index < binary.length; index++) bytes[filled++] = binary.charCodeAt(index);
    pending = signs.slice(usable);
  }
  return bytes.subarray(0, filled);
}
