// Reads a text line by line, without splitting all of it.

/** A line of a text, with its place in the text. */
export interface Line {
  /** The line without its line break. */
  text: string;
  start: number;
  /** Where the next line begins, or the text's length. */
  end: number;
}

/** Returns the line that begins at `start`. */
export function lineAt(text: string, start: number): Line {
  const lineBreak = text.indexOf('\n', start);
  const stop = lineBreak === -1 ? text.length : lineBreak;
  const hasReturn = stop > start && text[stop - 1] === '\r';
  return { text: text.slice(start, hasReturn ? stop - 1 : stop), start, end: lineBreak === -1 ? stop : stop + 1 };
}

/** Returns the first line from `start` on that isn't blank. */
export function nextNonBlankLine(text: string, start: number): Line | undefined {
  for (let position = start; position < text.length; ) {
    const line = lineAt(text, position);
    if (!isBlank(line.text)) return line;
    position = line.end;
  }
  return undefined;
}

export const isBlank = (line: string): boolean => !/\S/.test(line);

/** Returns the width of a line's indent. A tab counts as four spaces. */
export function indentOf(line: string): number {
  let width = 0;
  for (const character of line) {
    if (character === ' ') width += 1;
    else if (character === '\t') width += 4;
    else break;
  }
  return width;
}

/**
 * Removes an indent of this width, or the whole indent if it is narrower. A tab counts as four spaces, and is never
 * removed in part.
 */
export function removeIndent(line: string, width: number): string {
  let position = 0;
  for (let removed = 0; removed < width; position++) {
    if (line[position] === ' ') removed += 1;
    else if (line[position] === '\t') removed += 4;
    else break;
  }
  return line.slice(position);
}
