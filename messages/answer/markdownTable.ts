// Tables written with "|" and a line of dashes below their head.
import { isDisplayedFormula, isFormula, isPlausibleMath } from './formulas/formulaText';
import { isBlank, type Line, lineAt, nextNonBlankLine } from './textLines';

type CellAlign = 'left' | 'center' | 'right' | undefined;

export interface TableData {
  header: string[];
  body: string[][];
  align?: CellAlign[];
}

const isRow = (line: string): boolean => /^\s*\|[^|]*\|/.test(line);

const isSeparator = (line: string): boolean => /^[\s|:-]+$/.test(line) && line.includes('|') && line.includes('-');

/** Some models put a blank line between a table's rows. */
function nextRow(text: string, line: Line): Line | undefined {
  if (line.end >= text.length) return undefined;
  const next = lineAt(text, line.end);
  if (!isBlank(next.text)) return next.text.includes('|') ? next : undefined;
  const written = nextNonBlankLine(text, next.end);
  return written && isRow(written.text) ? written : undefined;
}

export function startsMarkdownTable(text: string, line: Line): boolean {
  if (!line.text.includes('|') || isSeparator(line.text)) return false;
  const next = nextRow(text, line);
  return next !== undefined && isSeparator(next.text);
}

export function endOfMarkdownTable(text: string, first: Line): number {
  let last = first;
  for (let row = nextRow(text, first); row; row = nextRow(text, row)) {
    const isApart = row.start > last.end;
    if (isApart && startsMarkdownTable(text, row)) break;
    last = row;
  }
  return last.end;
}

export function parseMarkdownTable(text: string): TableData {
  const [head = '', separator = '', ...rows] = text.split('\n').filter((line) => !isBlank(line));
  const header = splitCells(head);
  const body = padRows(rows.map(splitCells), header.length);
  return { header, body, align: splitCells(separator).map(readAlign) };
}

/** So many cells for each one that was written. */
const MOST_FILLED = 4;

/** Gives short rows the cells that they lack, unless that would multiply the table. */
export function padRows(rows: string[][], width: number): string[][] {
  const written = rows.reduce((sum, row) => sum + row.length, width);
  if (rows.length * width > written * MOST_FILLED) return rows;
  return rows.map((row) => [...row, ...Array<string>(Math.max(0, width - row.length)).fill('')]);
}

function readAlign(dashes: string): CellAlign {
  const isLeft = dashes.startsWith(':');
  if (dashes.endsWith(':')) return isLeft ? 'center' : 'right';
  return isLeft ? 'left' : undefined;
}

const ROW_PIECES = /`[^`]*`|(\$\$?)((?:[^$]|(?<=\\)\$)+)(?<!\\)\1|(\\\()(.{0,400}?)\\\)|\\[|$]|\$+|[^|`$\\]+|./g;

/** Cuts a row at its "|", except at those within code or a formula. */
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

/** "$5 | 10$" are two cells. Outside of a table, "3 | 12" says that 3 divides 12. */
const TWO_PRICES = /^\s*\d[^\\=^]*\s\|\s/;

function isCellFormula({ 1: dollars, 2: source = '', 4: bracketed, index, input }: RegExpExecArray, after: string) {
  if (dollars === '$$') return isDisplayedFormula(source, after);
  if (dollars && (TWO_PRICES.test(source) || !isFormula(source, input.slice(Math.max(0, index - 2), index), after))) {
    return false;
  }
  return isPlausibleMath(bracketed ?? source);
}
