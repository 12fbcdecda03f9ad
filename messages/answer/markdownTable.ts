// Reads tables that are written with "|" and have a line of dashes below their header.
import { isDisplayedFormula, isFormula, isPlausibleMath } from './formulas/formulaText';
import { isBlank, type Line, lineAt, nextNonBlankLine } from './textLines';

type CellAlign = 'left' | 'center' | 'right' | undefined;

/** The cells of a table, and the alignment of its columns. */
export interface TableData {
  header: string[];
  body: string[][];
  align?: CellAlign[];
}

const isRow = (line: string): boolean => /^\s*\|[^|]*\|/.test(line);

const isSeparator = (line: string): boolean => /^[\s|:-]+$/.test(line) && line.includes('|') && line.includes('-');

/** Returns the next row of a table, even after a blank line, because some models put blank lines between the rows. */
function nextRow(text: string, line: Line): Line | undefined {
  if (line.end >= text.length) return undefined;
  const next = lineAt(text, line.end);
  if (!isBlank(next.text)) return next.text.includes('|') ? next : undefined;
  const written = nextNonBlankLine(text, next.end);
  return written && isRow(written.text) ? written : undefined;
}

/** Returns whether a table begins with this line. */
export function startsMarkdownTable(text: string, line: Line): boolean {
  if (!line.text.includes('|') || isSeparator(line.text)) return false;
  const next = nextRow(text, line);
  return next !== undefined && isSeparator(next.text);
}

/** Returns the place in the text where the table ends. `first` is the table's first line. */
export function endOfMarkdownTable(text: string, first: Line): number {
  let last = first;
  for (let row = nextRow(text, first); row; row = nextRow(text, row)) {
    const isApart = row.start > last.end;
    if (isApart && startsMarkdownTable(text, row)) break;
    last = row;
  }
  return last.end;
}

/** Returns the cells of a table that is written in markdown. */
export function parseMarkdownTable(text: string): TableData {
  const [head = '', separator = '', ...rows] = text.split('\n').filter((line) => !isBlank(line));
  const header = splitCells(head);
  const body = padRows(rows.map(splitCells), header.length);
  return { header, body, align: splitCells(separator).map(readAlign) };
}

/** A table can become at most this many times as large when `padRows` adds empty cells. */
const MAX_CELLS_PER_WRITTEN_CELL = 4;

/** Adds the missing cells to short rows, unless that would multiply the size of the table. */
export function padRows(rows: string[][], width: number): string[][] {
  const written = rows.reduce((sum, row) => sum + row.length, width);
  if (rows.length * width > written * MAX_CELLS_PER_WRITTEN_CELL) return rows;
  return rows.map((row) => [...row, ...Array<string>(Math.max(0, width - row.length)).fill('')]);
}

function readAlign(dashes: string): CellAlign {
  const isLeft = dashes.startsWith(':');
  if (dashes.endsWith(':')) return isLeft ? 'center' : 'right';
  return isLeft ? 'left' : undefined;
}

const ROW_PIECES = /`[^`]*`|(\$\$?)((?:[^$]|(?<=\\)\$)+)(?<!\\)\1|(\\\()(.{0,400}?)\\\)|\\[|$]|\$+|[^|`$\\]+|./g;

/** Splits a row at each "|", except within code or a formula, or after a backslash. */
export function splitCells(row: string): string[] {
  const text = row.trim().replace(/^\|/, '');
  const pieces = new RegExp(ROW_PIECES);
  const cells: string[] = [];
  let cell = '';
  for (let match = pieces.exec(text); match; match = pieces.exec(text)) {
    let [piece] = match;
    const opening = match[1] ?? match[3];
    if (opening && !isCellFormula(match, text.charAt(pieces.lastIndex))) {
      piece = opening;
      pieces.lastIndex = match.index + opening.length;
    }
    if (piece === '|') {
      cells.push(cell.trim());
      cell = '';
    } else cell += piece.replaceAll('\\|', '|');
  }
  if (cell.trim() !== '' || cells.length === 0) cells.push(cell.trim());
  return cells;
}

/**
 * Matches the text between the two "$" of "$5 | 10$". In a table, these are prices in two cells. `isFormula` can't know
 * that: outside of a table, "$3 | 12$" is a formula (3 divides 12).
 */
const TWO_PRICES = /^\s*\d[^\\=^]*\s\|\s/;

function isCellFormula({ 1: dollars, 2: source = '', 4: bracketed, index, input }: RegExpExecArray, after: string) {
  if (dollars === '$$') return isDisplayedFormula(source, after);
  if (dollars && (TWO_PRICES.test(source) || !isFormula(source, input.slice(Math.max(0, index - 2), index), after))) {
    return false;
  }
  return isPlausibleMath(bracketed ?? source);
}
