// Splits long code into chunks of lines. While the code grows, only its last chunk changes, and the colours are added
// chunk by chunk.

const CHUNK_LINES = 60;

/** Splits plain code, without colours, into chunks of whole lines. */
export function splitCodeIntoChunks(code: string): string[] {
  const chunks: string[] = [];
  let start = 0;
  let position = 0;
  for (let lines = 1; ; lines++) {
    const lineBreak = code.indexOf('\n', position);
    if (lineBreak === -1) break;
    position = lineBreak + 1;
    if (lines % CHUNK_LINES !== 0) continue;
    chunks.push(code.slice(start, position));
    start = position;
  }
  chunks.push(code.slice(start));
  return chunks;
}

/**
 * Limits the coloured spans that a chunk opens again. Ordinary code has only a few nested ones. Hostile code could have
 * thousands, and each chunk would repeat them.
 */
const DEEPEST_COLORS = 20;

/**
 * Splits highlighted code at the same lines as the plain code. A span that continues in the next chunk is opened again
 * there, and the browser adds the missing end tags.
 */
export function splitMarkupIntoChunks(markup: string): string[] {
  const open: string[] = [];
  return splitCodeIntoChunks(markup).map((chunk) => {
    const reopened = open.slice(-DEEPEST_COLORS).join('');
    for (const tag of chunk.match(/<span[^>]*>|<\/span>/g) ?? []) {
      if (tag === '</span>') open.pop();
      else open.push(tag);
    }
    return reopened + chunk;
  });
}
