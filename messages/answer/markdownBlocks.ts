// Splits an answer into blocks of whole lines: paragraphs, headings, lists, tables and code. While the answer grows,
// new text changes only its last blocks, so answerParser.ts doesn't parse the earlier ones again.
import { splitTrailingLinks } from './answerSources';
import { countCodeMarks } from './code/programNumbers';
import { decodeEntities } from './entities';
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
    | { kind: 'code'; lang: string; text: string; isOpen: boolean }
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
const CODE_INDENT = 4;
const LANGUAGE_NAMES = new Map([
  ['c++', 'cpp'],
  ['c#', 'csharp'],
]);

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
  const fence = readFence(line.text);
  if (fence) return readCode(text, line, fence, place);
  const codeTag = readCodeTag(text, line);
  if (codeTag) return readTaggedCode(text, codeTag, place);
  const isFirst = depth === 0 && !previous;
  if (isWebPage(line.text) || (isFirst && isSvg(line.text))) return readWebPage(text, line, place);

  const heading = readHeading(line.text);
  if (heading) return [{ ...place, kind: 'heading', ...heading }, line.end];
  if (isDivider(line.text)) return [{ ...place, kind: 'divider', text: '' }, line.end];

  const nested = nestedKind(line.text, depth);
  if (nested) {
    const first = lineAt(text, line.start);
    const end = nested === 'list' ? endOfList(text, first) : endOfQuote(text, first);
    return [{ ...place, kind: nested, text: text.slice(line.start, end) }, end];
  }
  if (startsMarkdownTable(text, line)) {
    const end = endOfMarkdownTable(text, line);
    return [{ ...place, kind: 'table', text: text.slice(line.start, end) }, end];
  }

  if (depth === 0 && startsIndentedCode(text, line)) {
    const end = endOfIndentedCode(text, line);
    const code = removeCodeIndent(text.slice(line.start, end), CODE_INDENT);
    return [{ ...place, kind: 'code', lang: '', text: code, isOpen: false }, end];
  }

  const end = endOfParagraph(text, line, depth);
  const paragraph = text.slice(line.start, end).trimEnd();
  return [{ ...place, kind: 'paragraph', ...splitSources(text, paragraph, end, previous) }, end];
}

// Code

interface Fence {
  mark: string;
  lang: string;
  indent: number;
}

function readFence(line: string): Fence | undefined {
  const match = /^[ \t]*(`{3,}|~{3,})[ \t]*([a-z\d+#-]*)/i.exec(line);
  if (!match) return undefined;
  const [opening, mark = '', name = ''] = match;
  if (mark.startsWith('`') && line.includes('`', opening.length)) return undefined;
  return { mark, lang: languageOf(name), indent: indentOf(line) };
}

function languageOf(name: string): string {
  const lang = name.toLowerCase();
  return LANGUAGE_NAMES.get(lang) ?? lang;
}

/**
 * Returns where in a line a code fence opens after other words, as in "Here it is: ```python", or -1. A fence without a
 * language needs a space before it, otherwise it may be a closing fence.
 */
function findLateFence(line: string): number {
  const last = line.lastIndexOf('```');
  const lang = line.slice(last + 3).trim();
  if (last === -1 || !/^[\w+#-]*$/.test(lang)) return -1;
  const start = startOfRun(line, last, '`');
  const before = line.slice(0, start).trimEnd();
  if (before === '' || before.endsWith('`') || (before.length === start && lang === '')) return -1;
  return countFences(before) % 2 === 0 ? start : -1;
}

/** Returns where a run of one character begins. The run ends at `end`. */
function startOfRun(line: string, end: number, character: string): number {
  let start = end;
  while (start > 0 && line[start - 1] === character) start -= 1;
  return start;
}

const countFences = (line: string): number => line.match(/`{3,}/g)?.length ?? 0;

/**
 * Returns the line that begins at `start`. If a code block begins in the middle of the line, as in "So: ```python",
 * returns only the text before the code block. An unfinished line is returned whole, because the next words may show
 * that the "```" marks only a few words as code, as in "Use ```cd``` here".
 */
function proseLineAt(text: string, start: number): Line {
  const line = lineAt(text, start);
  if (text[line.end - 1] !== '\n') return line;
  const tag = findLateCodeTag(text, line);
  const code = tag === -1 ? findLateFence(line.text) : tag;
  return code === -1 ? line : { text: line.text.slice(0, code), start, end: start + code };
}

// Some models write code as `<code lang="js">…</code>`. It is shown as a block if it has several lines, or if it has a
// language and ends its line. Other code stays in its sentence.

const CODE_TAG = /[ \t]*<code(?: lang="([^"<>]{0,30})")?>/y;
/** In characters. Without a language, a tag whose "</code>" doesn't follow within this distance is only a word. */
const LONGEST_PLAIN_CODE = 4000;

/** Returns the language of the code block that a tag opens at this place of a line, and where the code begins. */
function readCodeTag(text: string, line: Line, place = 0): { lang: string; codeStart: number } | undefined {
  CODE_TAG.lastIndex = place;
  const [tag, lang] = CODE_TAG.exec(line.text) ?? [];
  if (!tag) return undefined;
  const codeStart = place + tag.length;
  const end = line.text.indexOf('</code>', codeStart);
  const hasLanguage = lang !== undefined;
  // A space after a tag without a language means that the text is about the tag.
  const goesOn =
    hasLanguage ||
    (/^(?:\s*$|[^\s,.:;)`])/.test(line.text.slice(codeStart)) && hasPlainCodeEnd(text, line.start + codeStart));
  const isBlock = end === -1 ? goesOn : hasLanguage && isBlank(line.text.slice(end + '</code>'.length));
  return isBlock ? { lang: languageOf(lang ?? ''), codeStart: line.start + codeStart } : undefined;
}

const hasPlainCodeEnd = (text: string, codeStart: number): boolean =>
  text.slice(codeStart, codeStart + LONGEST_PLAIN_CODE).includes('</code>');

/**
 * Returns the position of the first "<code>" in a growing answer whose "</code>" may still arrive, because a code block
 * begins there then. Without such a tag, returns the length of the text.
 */
export function findPossibleCodeStart(text: string): number {
  const tail = text.slice(-LONGEST_PLAIN_CODE - '<code>'.length);
  const place = tail.indexOf('<code>', tail.lastIndexOf('</code>') + 1);
  return place === -1 ? text.length : text.length - tail.length + place;
}

/** Returns where in a line a tag opens a code block after other words, or -1. */
function findLateCodeTag(text: string, line: Line): number {
  const start = line.text.lastIndexOf('<code');
  if (start === -1 || line.text.trimStart().startsWith('|')) return -1;
  const before = line.text.slice(0, start);
  const isWithinBackticks = before.split(/`+/).length % 2 === 0;
  return isBlank(before) || isWithinBackticks || !readCodeTag(text, line, start) ? -1 : start;
}

function readTaggedCode(
  text: string,
  { lang, codeStart }: { lang: string; codeStart: number },
  place: BlockPlace,
): [AnswerBlock, number] {
  const end = text.indexOf('</code>', codeStart);
  const code = decodeEntities(text.slice(codeStart, end === -1 ? undefined : end)).replace(/^[ \t]*\r?\n/, '');
  let next = end === -1 ? text.length : end + '</code>'.length;
  while (text[next] === ' ') next += 1;
  return [{ ...place, kind: 'code', lang, text: code, isOpen: end === -1 }, next];
}

/** Returns the code fence that a line of a list opens, at its start or after other words. */
const readListFence = (line: string): Fence | undefined =>
  readFence(line) ?? readFence(line.slice(findLateFence(line)));

/** Returns the code fence that is still open after a line of a list. */
function fenceAfter(fence: Fence | undefined, line: string): Fence | undefined {
  if (fence) return findFenceEnd(line, fence.mark) === -1 ? fence : undefined;
  return readListFence(line.slice(readMarker(line)?.width ?? 0));
}

/** Ends the unfinished code of an answer that broke off, so that the notice below it isn't shown as code. */
export function closeUnfinishedCode(text: string): string {
  const lines = text.endsWith('\n') ? text : `${text}\n`;
  const last = parseBlocks(lines).at(-1);
  // Only a list or a code block can contain unfinished code. A quote ends with its last line, and so does its code.
  const isInList = last?.kind === 'list';
  if (!isInList && !(last?.kind === 'code' && last.isOpen)) return text;
  const opening = lineAt(lines, last.start);
  const endTag = readCodeTag(lines, opening) ? '</code>' : endTagOf(last.text);
  const fence = isInList
    ? last.text.split('\n').reduce(fenceAfter, undefined)
    : (readFence(opening.text) ?? { mark: endTag, indent: 0 });
  return fence ? `${lines}${' '.repeat(fence.indent)}${fence.mark}` : text;
}

/** Returns where in a line of code the closing fence begins, or -1. The fence may follow the last words of the code. */
function findFenceEnd(line: string, mark: string): number {
  const end = line.trimEnd();
  const character = mark.charAt(0);
  const start = startOfRun(end, end.length, character);
  if (end.length - start < mark.length) return -1;
  if (isBlank(end.slice(0, start))) return 0;
  return character === '`' && countFences(end) % 2 === 1 ? start : -1;
}

function isRunOf(text: string, character: string): boolean {
  for (const each of text) if (each !== character) return false;
  return true;
}

function readCode(text: string, opening: Line, fence: Fence, place: BlockPlace): [AnswerBlock, number] {
  let position = opening.end;
  let end = text.length;
  let codeEnd = text.length;
  let isOpen = true;
  while (isOpen && position < text.length) {
    const line = lineAt(text, position);
    const fenceEnd = findFenceEnd(line.text, fence.mark);
    if (fenceEnd !== -1) {
      codeEnd = line.start + fenceEnd;
      end = line.end;
      isOpen = false;
    }
    position = line.end;
  }
  const code = removeCodeIndent(text.slice(opening.end, codeEnd), fence.indent);
  return [{ ...place, kind: 'code', lang: fence.lang, text: code, isOpen }, end];
}

/**
 * Removes up to `indent` spaces from the start of each line, because the whole code block is indented, for example in a
 * list.
 */
const removeCodeIndent = (code: string, indent: number): string =>
  indent === 0
    ? code
    : code
        .split('\n')
        .map((line) => removeIndent(line, indent))
        .join('\n');

/**
 * Returns whether code without a fence begins in this line. Some models mark code only by its indent. An indented
 * formula isn't code.
 */
function startsIndentedCode(text: string, line: Line): boolean {
  if (indentOf(line.text) < CODE_INDENT || /^\s*(?:\$\$|\\\[)/.test(line.text)) return false;
  const lineBefore = text.slice(text.lastIndexOf('\n', line.start - 2) + 1, line.start);
  return line.start === 0 || isBlank(lineBefore);
}

function endOfIndentedCode(text: string, first: Line): number {
  let last = first;
  for (let line: Line | undefined = first; line && indentOf(line.text) >= CODE_INDENT; ) {
    last = line;
    line = nextNonBlankLine(text, line.end);
  }
  return last.end;
}

/** Some models answer with a web page that has no code fence around it. */
const isWebPage = (line: string): boolean => /^\s*<(?:!doctype html|html)[\s>]/i.test(line);

/** An SVG drawing without a code fence counts as code only at the beginning of an answer. */
const isSvg = (line: string): boolean => /^\s*<svg[\s>]/i.test(line);

/** Returns whether a message contains code: in a fence, or as a web page or SVG drawing without a fence. */
export const hasCode = (text: string): boolean =>
  text.includes('```') || text.includes('<code lang="') || isSvg(text) || text.split('\n').some(isWebPage);

const endTagOf = (page: string): string => (isSvg(page) ? '</svg>' : '</html>');

function readWebPage(text: string, opening: Line, place: BlockPlace): [AnswerBlock, number] {
  const endTag = endTagOf(opening.text);
  let position = opening.start;
  let isOpen = true;
  while (isOpen && position < text.length) {
    const line = lineAt(text, position);
    position = line.end;
    isOpen = !line.text.slice(-40).trimEnd().toLowerCase().endsWith(endTag);
  }
  return [{ ...place, kind: 'code', lang: 'html', text: text.slice(opening.start, position), isOpen }, position];
}

// Headings and dividers

function readHeading(line: string): { level: number; text: string } | undefined {
  const match = /^ {0,3}(#+)[ \t]+(?=\S)/.exec(line);
  if (!match) return undefined;
  const text = line.slice(match[0].length).trimEnd();
  const closing = text.lastIndexOf(' ') + 1;
  const hasClosing = closing > 0 && isRunOf(text.slice(closing), '#');
  return { level: match[1]?.length ?? 1, text: hasClosing ? text.slice(0, closing).trimEnd() : text };
}

function isDivider(line: string): boolean {
  const mark = line.trimStart().charAt(0);
  if (mark !== '-' && mark !== '*' && mark !== '_') return false;
  const marks = line.replace(/\s/g, '');
  return marks.length >= 3 && isRunOf(marks, mark);
}

// Lists and quotes

const MARKER = /^([ \t]*)(?:[-*+•]|(\d{1,9})[.)])(?:[ \t]+|$)/;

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

/** Returns where a block of code ends, including its closing fence. */
function endOfFence(text: string, start: number, mark: string): number {
  for (let position = start; position < text.length; ) {
    const line = lineAt(text, position);
    if (findFenceEnd(line.text, mark) !== -1) return line.end;
    position = line.end;
  }
  return text.length;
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
  if (readFence(line.text) || readCodeTag(text, line)) return true;
  if (readHeading(line.text) || isDivider(line.text) || isWebPage(line.text)) return true;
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
