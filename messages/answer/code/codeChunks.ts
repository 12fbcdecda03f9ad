// Long code is drawn in chunks of lines: while it grows only its last chunk changes, and its colours arrive in slices.

const CHUNK_LINES = 60;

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

/** A program's colours lie a few deep; a hostile one's would be opened anew by the thousand, in every chunk. */
const DEEPEST_COLORS = 20;

/** Cuts highlighted code at the same lines. Spans that reach over a cut are opened again; the browser closes them. */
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
