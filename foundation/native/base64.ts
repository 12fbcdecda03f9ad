/**
 * How many characters are decoded at once. Base64 consists of groups of four characters. The number is a multiple of
 * four, so that usually no group is divided between two pieces.
 */
const PIECE_LENGTH = 1 << 20;

/** Decodes base64 piece by piece, because decoding a large file at once would take twice the memory. */
export function decodeBase64(text: string): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(Math.ceil((text.length * 3) / 4));
  let filled = 0;
  let pending = '';
  for (let start = 0; start < text.length; start += PIECE_LENGTH) {
    // Android adds line breaks. When they are removed, a piece may end in the middle of a group of four characters. The
    // rest of the piece is kept in `pending` and decoded with the next piece.
    const signs = pending + text.slice(start, start + PIECE_LENGTH).replace(/\s+/g, '');
    const isLast = start + PIECE_LENGTH >= text.length;
    const usable = isLast ? signs.length : signs.length - (signs.length % 4);
    const binary = atob(signs.slice(0, usable));
    for (let index = 0; index < binary.length; index++) bytes[filled++] = binary.charCodeAt(index);
    pending = signs.slice(usable);
  }
  return bytes.subarray(0, filled);
}
