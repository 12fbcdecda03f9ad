// Finds tables that aren't written as markdown: cells between "|", columns separated by tabs or spaces, and tables
// drawn with box characters.
import { type InlinePiece, parseInline } from './markdownInline';
import { padRows, splitCells, type TableData } from './markdownTable';

const BAR = '│';
/** Matches a line that is drawn between the rows of a table, or around them. */
const RULE = /^\s*[\u2500-\u257f]+\s*$/;
const FILE_TREE = /^[ \t│]*[├└]── [^│\n]*$/m;

/** Returns the table that a paragraph contains, or undefined if the paragraph is ordinary text. */
export function findPlainTable(paragraph: string): TableData | undefined {
  if (!paragraph.includes('\n') || paragraph.includes('**')) return undefined;
  if (FILE_TREE.test(paragraph)) return undefined;
  return detectPlainTable(boxDrawingToPipeTable(paragraph));
}

/**
 * Returns the table whose cells are separated by "|", tabs or spaces, or undefined if the text contains none. Only a
 * step of `findPlainTable`, which also finds tables drawn with "│".
 */
export function detectPlainTable(paragraph: string): TableData | undefined {
  const text = paragraph.replaceAll('\r', '').trim();
  if (text.includes('```') || /^(?: {4}|\t)/m.test(text) || /^\w+\s*=/m.test(text)) return undefined;
  const lines = text
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => line !== '');
  if (lines.length < 2) return undefined;
  return text.includes('|') ? readBarTable(lines) : readAlignedTable(lines);
}

function readBarTable(lines: string[]): TableData | undefined {
  const counts = lines.map((line) => countBars(parseInline(line)));
  if (counts.reduce((sum, count) => sum + count, 0) / counts.length < 2) return undefined;
  const usual = mostFrequent(counts);
  const regular = counts.filter((count) => Math.abs(count - usual) <= 1);
  if (regular.length < lines.length * 0.7) return undefined;

  const [header = [], ...rows] = lines.map(splitCells);
  const body = rows.filter((cells, place) => {
    const isRule = cells.every((cell) => /^-+$/.test(cell));
    const isSeparator = place === 0 && cells.every((cell) => /^:?-+:?$/.test(cell));
    return !isRule && !isSeparator;
  });
  return { header, body };
}

/** Returns how many "|" a text contains, except within formulas and code. */
function countBars(pieces: InlinePiece[]): number {
  return pieces.reduce((sum, piece) => {
    if (typeof piece === 'string') return sum + piece.split('|').length - 1;
    return piece.kind === 'mark' ? sum + countBars(piece.children) : sum;
  }, 0);
}

/** Returns the most frequent count. If several are equally frequent, returns the one that occurs last. */
function mostFrequent(counts: number[]): number {
  const frequencies = new Map<number, number>();
  for (const count of counts) frequencies.set(count, (frequencies.get(count) ?? 0) + 1);
  const highest = Math.max(...frequencies.values());
  return counts.findLast((count) => frequencies.get(count) === highest) ?? 0;
}

function readAlignedTable(lines: string[]): TableData | undefined {
  const hasTab = lines.some((line) => line.includes('\t'));
  const separator = hasTab ? '\t' : /\s{2,}/;
  const rows = lines.map((line) => line.split(separator).map((cell) => cell.trim()));
  const width = rows.reduce((widest, row) => Math.max(widest, row.length), 0);
  if (width < 2) return undefined;
  // If too few lines have wide gaps, the gaps are typing errors, not columns.
  const regular = rows.filter((row) => row.length > 1);
  if (!hasTab && regular.length < rows.length * 0.7) return undefined;
  const [header = [], ...body] = padRows(rows, width);
  return { header, body };
}

/** Turns a table drawn with "│" into a markdown table. The table may have no frame. */
export function boxDrawingToPipeTable(paragraph: string): string {
  const lines = paragraph.split('\n').filter((line) => line.trim() !== '');
  const drawn = lines.filter((line) => !RULE.test(line)).map((line) => line.split(BAR).map((cell) => cell.trim()));
  // The frame is drawn in every row. A "│" that only some rows begin with separates an empty cell.
  const start = drawn.every(([first]) => first === '') ? 1 : 0;
  const end = drawn.every((cells) => cells.at(-1) === '') ? -1 : undefined;
  const [header, ...rows] = drawn.map((cells) => cells.slice(start, end));
  if (!header || drawn.some((cells) => cells.length < 2) || (header.length < 2 && !(start && end))) return paragraph;
  return [header, header.map(() => '---'), ...rows].map((cells) => `| ${cells.join(' | ')} |`).join('\n');
}
