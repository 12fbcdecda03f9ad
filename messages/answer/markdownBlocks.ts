// Splits an answer into blocks of whole lines: paragraphs, headings, lists, tables and code. While the answer grows,
// new text changes only its last blocks, so answerParser.ts doesn't parse the earlier ones again.
import { splitTrailingLinks } from './answerSources';
import {
  type Code,
  endOfFence,
  type Fence,
  findFenceEnd,
  findMissingEnd,
  proseLineAt,
  readCode,
  readFence,
  readIndentedCode,
  readListFence,
  startsCode,
} from './code/codeBlocks';
import { countCodeMarks } from './code/programNumbers';
import { BLANK_LINE, isFormulaInWords, isSentence } from './formulas/formulaText';
import { endOfMarkdownTable, startsMarkdownTable } from './markdownTable';
import { indentOf, isBlank, type Line, lineAt, nextNonBlankLine, removeIndent } from './textLines';
import { isAddress } from './webAddress';

interface BlockPlace {
  /** Where the block begins in the text. */
  start: number;
  /** How many marks that can begin or end code the answer contains before this block. See `numberPrograms`. */
  codeMarks: number;
}

/** A block of an answer, such as a paragraph, a list or a table, with its markdown text. */
export type AnswerBlock = BlockPlace &
  (
    | { kind: 'paragraph'; text: string; sources: string[] }
    | { kind: 'heading'; level: number; text: string }
    | ({ kind: 'code' } & Code)
    | { kind: 'list' | 'quote' | 'table'; text: string }
    | { kind: 'divider'; text: string }
  );

interface ListItem {
  /** The item's number, or null in a list with bullet points. */
  number: number | null;
  text: string;
}

/** Limits how deep lists and quotes can be nested. Deeper ones are shown as typed. */
const DEEPEST_NESTING = 6;
/** In characters. A "$$" whose formula doesn't end within this distance doesn't begin a formula. */
const LONGEST_FORMULA = 4000;

interface ParseOptions {
  /** Where to begin: at the start of the text, or at the start of a block that was found before. */
  start?: number;
  /** The last block before the position `start`. */
  previous?: AnswerBlock;
  codeMarks?: number;
  depth?: number;
}

/** Splits a markdown text into its blocks, such as paragraphs, lists and tables. */
export function parseBlocks(text: string, context: ParseOptions = {}): AnswerBlock[] {
  const { depth = 0 } = context;
  let { previous, codeMarks = 0 } = context;
  const blocks: AnswerBlock[] = [];
  let position = context.start ?? 0;
  while (position < text.length) {
    const line = proseLineAt(text, position);
    if (isBlank(line.text)) {
      position = line.end;
      continue;
    }
    const [block, end] = readBlock(text, line, { start: line.start, codeMarks }, depth, previous);
    blocks.push(block);
    codeMarks += countCodeMarks(text.slice(line.start, end));
    previous = block;
    position = end;
  }
  return blocks;
}

function readBlock(
  text: string,
  line: Line,
  place: BlockPlace,
  depth: number,
  previous?: AnswerBlock,
): [block: AnswerBlock, end: number] {
  const found = readCode(text, line, depth === 0 && !previous);
  if (found) return [{ ...place, kind: 'code', ...found.code }, found.end];

  const heading = readHeading(line.text);
  if (heading) return [{ ...place, kind: 'heading', ...heading }, line.end];
  if (isDivider(line.text)) return [{ ...place, kind: 'divider', text: '' }, line.end];

  // The whole line, because "1." in "1.```python" isn't the marker of a list.
  const first = lineAt(text, line.start);
  const nested = nestedKind(first.text, depth);
  if (nested) {
    const end = nested === 'list' ? endOfList(text, first) : endOfQuote(text, first);
    return [{ ...place, kind: nested, text: text.slice(line.start, end) }, end];
  }
  if (startsMarkdownTable(text, line)) {
    const end = endOfMarkdownTable(text, line);
    return [{ ...place, kind: 'table', text: text.slice(line.start, end) }, end];
  }

  const indented = depth === 0 ? readIndentedCode(text, line) : undefined;
  if (indented) return [{ ...place, kind: 'code', ...indented.code }, indented.end];

  const end = endOfParagraph(text, line, depth);
  const paragraph = text.slice(line.start, end).trimEnd();
  // The addresses in a list or a quote belong to its text.
  const parts = depth === 0 ? splitSources(text, paragraph, end, previous) : { text: paragraph, sources: [] };
  return [{ ...place, kind: 'paragraph', ...parts }, end];
}

/** Ends the unfinished code of an answer that broke off, so that the notice below it isn't shown as code. */
export function closeUnfinishedCode(text: string): string {
  const lines = text.endsWith('\n') ? text : `${text}\n`;
  const last = parseBlocks(lines).at(-1);
  // Only a list or a code block can contain unfinished code. A quote ends with its last line, and so does its code.
  const isInList = last?.kind === 'list';
  if (!isInList && !(last?.kind === 'code' && last.isOpen)) return text;
  const fence = isInList
    ? last.text.split('\n').reduce(fenceAfter, undefined)
    : findMissingEnd(lines, lineAt(lines, last.start));
  return fence ? `${lines}${' '.repeat(fence.indent)}${fence.mark}` : text;
}

// Headings and dividers

/** Matches the first row of a table without outer bars whose first column is called "#", as in "# | Name". */
const NUMBERED_TABLE = /^ {0,3}#(?:[ \t]*\||\t)/;

function readHeading(line: string): { level: number; text: string } | undefined {
  const match = /^ {0,3}(#+)[ \t]+(?=\S)/.exec(line);
  if (!match || NUMBERED_TABLE.test(line)) return undefined;
  const text = line.slice(match[0].length).trimEnd();
  const closing = text.lastIndexOf(' ') + 1;
  const hasClosing = closing > 0 && isRunOf(text.slice(closing), '#');
  return { level: match[1]?.length ?? 1, text: hasClosing ? text.slice(0, closing).trimEnd() : text };
}

function isRunOf(text: string, character: string): boolean {
  for (const each of text) if (each !== character) return false;
  return true;
}

function isDivider(line: string): boolean {
  const mark = line.trimStart().charAt(0);
  if (mark !== '-' && mark !== '*' && mark !== '_') return false;
  const marks = line.replace(/\s/g, '');
  return marks.length >= 3 && isRunOf(marks, mark);
}

// Lists and quotes

const MARKER = /^([ \t]*)(?:[-*+•]|(\d{1,9})[.)])(?:[ \t]+|\r?$)/;

function readMarker(line: string): { indent: number; number: number | null; width: number } | undefined {
  const match = MARKER.exec(line);
  if (!match) return undefined;
  const number = match[2] === undefined ? null : Number(match[2]);
  return { indent: indentOf(line), number, width: match[0].length };
}

function nestedKind(line: string, depth: number): 'list' | 'quote' | undefined {
  if (depth >= DEEPEST_NESTING) return undefined;
  if (/^ {0,3}>/.test(line)) return 'quote';
  return MARKER.test(line) ? 'list' : undefined;
}

function endOfList(text: string, first: Line): number {
  const marker = readMarker(first.text);
  const isNumbered = marker?.number !== null;
  const indent = marker?.indent ?? 0;
  const belongs = (line: Line): boolean => {
    if (indentOf(line.text) >= indent + 2) return true;
    if (isDivider(line.text)) return false;
    const next = readMarker(line.text);
    return next !== undefined && (next.number !== null) === isNumbered;
  };

  let end = first.end;
  let line: Line | undefined = first;
  while (line && (line === first || belongs(line))) {
    end = line.end;
    const fence = readListFence(line.text.slice(readMarker(line.text)?.width ?? 0));
    if (fence) end = endOfFence(text, line.end, fence.mark);
    line = nextNonBlankLine(text, end);
  }
  return end;
}

/** Returns the code fence that is still open after a line of a list. */
function fenceAfter(fence: Fence | undefined, line: string): Fence | undefined {
  if (fence) return findFenceEnd(line, fence.mark) === -1 ? fence : undefined;
  return readListFence(line.slice(readMarker(line)?.width ?? 0));
}

/** Splits the text of a list into its items. */
export function parseListItems(list: string): ListItem[] {
  const items: { number: number | null; lines: string[] }[] = [];
  const outermost = indentOf(list);
  let fence: Fence | undefined;
  for (const line of list.trimEnd().split('\n')) {
    const marker = fence ? undefined : readMarker(line);
    const startsItem = marker && (items.length === 0 || marker.indent < outermost + 2);
    const content = startsItem ? line.slice(marker.width) : line;
    if (startsItem) items.push({ number: marker.number, lines: [content] });
    else items.at(-1)?.lines.push(line);
    fence = fenceAfter(fence, line);
  }
  return items.map(({ number, lines }) => ({ number, text: joinItem(lines) }));
}

function joinItem([first = '', ...rest]: string[]): string {
  const indents = rest.filter((line) => !isBlank(line)).map(indentOf);
  const indent = indents.reduce((least, each) => (each > 0 && each < least ? each : least), Number.POSITIVE_INFINITY);
  const width = Number.isFinite(indent) ? indent : 0;
  return [first, ...rest.map((line) => removeIndent(line, width))].join('\n');
}

function endOfQuote(text: string, first: Line): number {
  let end = first.end;
  while (end < text.length) {
    const line = lineAt(text, end);
    if (!/^ {0,3}>/.test(line.text)) break;
    end = line.end;
  }
  return end;
}

/** Removes the ">" at the start of each line of a quote. */
export const removeQuotePrefixes = (quote: string): string => quote.trimEnd().replace(/^ {0,3}> ?/gm, '');

// Paragraphs

function endOfParagraph(text: string, first: Line, depth: number): number {
  let line = first;
  while (true) {
    const formulaEnd = endOfFormula(text, line);
    const end = formulaEnd === undefined ? line.end : lineAt(text, formulaEnd).end;
    if (end >= text.length) return end;
    line = proseLineAt(text, end);
    if (isBlank(line.text) || interruptsParagraph(text, line, depth)) return end;
  }
}

function interruptsParagraph(text: string, line: Line, depth: number): boolean {
  if (startsCode(text, line) || readHeading(line.text) || isDivider(line.text)) return true;
  const nested = nestedKind(line.text, depth);
  // Inside a paragraph, a number of 100 or more at the start of a line is a year or an amount. It doesn't begin a list.
  if (nested) return nested === 'quote' || (readMarker(line.text)?.number ?? 0) < 100;
  return startsMarkdownTable(text, line);
}

/**
 * Returns where a formula between "$$" and "$$", or between "\[" and "\]", ends if it begins in this line and continues
 * below it. Blank lines belong to the formula, and so do lines that look like list items, such as "- b". An unfinished
 * formula reaches to the text's end.
 */
function endOfFormula(text: string, line: Line): number | undefined {
  for (const [opening, closing] of [
    ['$$', '$$'],
    ['\\[', '\\]'],
  ] as const) {
    const start = findUnclosedFormula(line.text, opening, closing);
    if (start === undefined) continue;
    const rest = text.slice(line.end, line.end + LONGEST_FORMULA);
    const end = rest.indexOf(closing);
    if (end === -1 && rest.length === LONGEST_FORMULA) continue;
    const formula = end === -1 ? rest : rest.slice(0, end);
    if (opening === '$$' && isPriceLevel(line.text, start, formula)) continue;
    if (!/^[ \t]*(?:```|~~~)/m.test(formula)) return line.end + formula.length;
  }
  return undefined;
}

/**
 * Returns whether a "$$" is a price level, as in "Price: $$", and not the start of a formula. While an answer grows,
 * text that arrives later can change the result. See `findPossibleFormulaStart`. But after a blank line, a price level
 * must stay a price level, because answerParser.ts may not parse it again.
 */
function isPriceLevel(line: string, start: number, below: string): boolean {
  if (line[start + 2] === '$') return true;
  const isFirst = isBlank(line.slice(0, start));
  if (!isFirst && /^[ \t]*\r?\n/.test(below)) return true;
  const text = `${line.slice(start + 2)}\n${below}`;
  return isSentence(text) && !(isFirst && isFormulaInWords(text));
}

/**
 * Returns the position of the last "$$" in a growing answer, because later text may show that a formula begins there.
 * If a blank line comes after the "$$", or if there is no "$$", returns the length of the text.
 */
export function findPossibleFormulaStart(text: string): number {
  const tail = text.slice(-2 * LONGEST_FORMULA);
  const place = tail.lastIndexOf('$$');
  // Until a blank line follows, even a few words can become a formula, such as "Gross margin = …".
  const isUndecided = place !== -1 && !BLANK_LINE.test(tail.slice(place));
  return isUndecided ? text.length - tail.length + place : text.length;
}

function findUnclosedFormula(line: string, opening: string, closing: string): number | undefined {
  let start = line.indexOf(opening);
  while (start !== -1) {
    const end = line.indexOf(closing, start + 2);
    if (end === -1) {
      const standsAtEdge = isBlank(line.slice(0, start)) || isBlank(line.slice(start + 2));
      return standsAtEdge ? start : undefined;
    }
    start = line.indexOf(opening, end + 2);
  }
  return undefined;
}

/**
 * Separates the URLs at the end of a paragraph, because they are its sources. Only the last paragraph and a paragraph
 * before code can have sources. If a paragraph contains only URLs, they are the sources of the text above it. Without
 * such text, they stay in the paragraph.
 */
function splitSources(
  text: string,
  paragraph: string,
  end: number,
  previous?: AnswerBlock,
): { text: string; sources: string[] } {
  const next = nextNonBlankLine(text, end);
  if (next && !readFence(next.text)) return { text: paragraph, sources: [] };
  const { textWithoutLinks, expandableLinks } = splitTrailingLinks(paragraph);
  if (expandableLinks.length > 0) return { text: textWithoutLinks, sources: expandableLinks };
  const isAddressesOnly = previous && previous.kind !== 'code' && isAddressList(paragraph);
  return isAddressesOnly ? { text: '', sources: paragraph.split(/\s+/) } : { text: paragraph, sources: [] };
}

const isAddressList = (text: string): boolean => text.split('\n').every((line) => isAddress(line.trim()));
