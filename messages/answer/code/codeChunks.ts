// Long code is drawn in chunks of lines: while it grows only its last chunk changes, and its colours arrive in slices.

const CHUNK_LINES = 60;

export function cutLines(code: string): string[] {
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

/** Cuts highlighted code at the same lines; spans that reach over a cut are closed and opened again. */
export function cutMarkup(markup: string): string[] {
  let open: string[] = [];
  return cutLines(markup).map((chunk) => {
    const reopened = open.join('');
    for (const tag of chunk.match(/<span[^>]*>|<\/span>/g) ?? []) {
      if (tag === '</span>') open = open.slice(0, -1);
      else open = [...open, tag];
    }
    return reopened + chunk + '</span>'.repeat(open.length);
  });
}
