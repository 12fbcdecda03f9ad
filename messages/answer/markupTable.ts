// Tables written with "|" and a line of dashes below their head.
import { isPlausibleMath } from './formulas/formulaText';
import { isBlank, type Line, lineAt, nextWrittenLine } from './textLines';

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
  // Directly below the line, one "|" anywhere is enough. After a blank line, a row must begin with
  // "|" and have a second one, so that a sentence that merely contains "|" isn't drawn into the
  // table.
  if (!isBlank(next.text)) return next.text.includes('|') ? next : undefined;
  const written = nextWrittenLine(text, next.end);
  return written && isRow(written.text) ? written : undefined;
}

export function startsMarkupTable(text: string, line: Line): boolean {
  if (!line.text.includes('|') || isSeparator(line.text)) return false;
  const next = nextRow(text, line);
  return next !== undefined && isSeparator(next.text);
}

export function endOfMarkupTable(text: string, first: Line): number {
  let last = first;
  for (let row = nextRow(text, first); row; row = nextRow(text, row)) {
    // `nextRow` goes on from the end of the last row, so a later start means that blank lines were
    // skipped. Only then can a row with dashes below it open a table of its own.
    const isApart = row.start > last.end;
    if (isApart && startsMarkupTable(text, row)) break;
    last = row;
  }
  return last.end;
}

export function readMarkupTable(text: string): TableData {
  const [head = '', separator = '', ...rows] = text.split('\n').filter((line) => !isBlank(line));
  const header = splitCells(head);
  const body = fillRows(rows.map(splitCells), header.length);
  return { header, body, align: splitCells(separator).map(readAlign) };
}

/** So many cells for each one that was written. */
const MOST_FILLED = 4;

/** Gives short rows the cells that they lack, unless that would multiply the table. */
export function fillRows(rows: string[][], width: number): string[][] {
  // The sum starts with the header's cells. With a header of 10 cells and 9 rows of one cell, 19
  // are written; 90 is more than 19 * 4 = 76, so the rows stay short.
  const written = rows.reduce((sum, row) => sum + row.length, width);
  if (rows.length * width > written * MOST_FILLED) return rows;
  return rows.map((row) => [...row, ...Array<string>(Math.max(0, width - row.length)).fill('')]);
}

function readAlign(dashes: string): CellAlign {
  const isLeft = dashes.startsWith(':');
  if (dashes.endsWith(':')) return isLeft ? 'center' : 'right';
  return isLeft ? 'left' : undefined;
}

/**
 * In "$5 | $6", the digit after the second "$" rules out a formula, so the first "$" is matched
 * alone and the "|" still ends the cell.
 */
const ROW_PIECES = /`[^`]*`|\$[^$]+\$(?!\d)|\\\(.{0,400}?\\\)|\\\||[^|`$\\]+|./g;

/** Cuts a row at its "|", except at those within code or a formula. */
export function splitCells(row: string): string[] {
  const cells: string[] = [];
  let cell = '';
  for (const piece of row.trim().replace(/^\|/, '').match(ROW_PIECES) ?? []) {
    // A formula that isn't plausible is cut at its bars, so "$a | b$" would then give "$a" and
    // "b$".
    const [start = '', ...others] = staysWhole(piece) ? [piece.replaceAll('\\|', '|')] : piece.split('|');
    cell += start;
    for (const other of others) {
      cells.push(cell.trim());
      cell = other;
    }
  }
  // Nothing follows the closing "|" of a row, so it adds no cell, but an empty row still gives one
  // empty cell.
  if (cell.trim() !== '' || cells.length === 0) cells.push(cell.trim());
  return cells;
}

function staysWhole(piece: string): boolean {
  if (piece.startsWith('$') && piece.length > 2) return isPlausibleMath(piece.slice(1, -1));
  if (piece.startsWith('\\(')) return isPlausibleMath(piece.slice(2, -2));
  return piece !== '|';
}
