// Finds the code in an answer: in a fence such as "```python", between `<code>` tags, indented by four spaces, or as a
// web page or SVG drawing without any of these.
import { decodeCode } from '../entities';
import { indentOf, isBlank, type Line, lineAt, nextNonBlankLine, removeIndent } from '../textLines';

/** Code from an answer, without the marks around it. */
export interface Code {
  lang: string;
  text: string;
  /** The end of the code hasn't arrived yet. */
  isOpen: boolean;
}

interface FoundCode {
  code: Code;
  /** Where the next block begins in the text. */
  end: number;
}

const CODE_INDENT = 4;
const LANGUAGE_NAMES = new Map([
  ['c++', 'cpp'],
  ['c#', 'csharp'],
]);

/** Returns the code that begins in this line. An SVG drawing without a fence is code only at an answer's beginning. */
export function readCode(text: string, line: Line, isBeginning: boolean): FoundCode | undefined {
  const fence = readFence(line.text);
  if (fence) return readFencedCode(text, line, fence);
  const codeTag = readCodeTag(text, line);
  if (codeTag) return readTaggedCode(text, codeTag);
  return isWebPage(line.text) || (isBeginning && isSvg(line.text)) ? readWebPage(text, line) : undefined;
}

/** Returns whether code begins in this line, even directly below a paragraph. */
export const startsCode = (text: string, line: Line): boolean =>
  Boolean(readFence(line.text) || readCodeTag(text, line)) || isWebPage(line.text);

/** Returns whether a message contains code: in a fence, or as a web page or SVG drawing without a fence. */
export const hasCode = (text: string): boolean =>
  text.includes('```') || text.includes('<code lang="') || isSvg(text) || text.split('\n').some(isWebPage);

/**
 * Removes the invisible characters that change the direction of writing. With them, the user would see the code in
 * another order than the one in which it is copied and runs.
 */
export const removeDirectionMarks = (code: string): string => code.replace(/[\u202a-\u202e\u2066-\u2069]/g, '');

/** Returns the fence that would end the code that begins in this line. For code without a fence, returns its end tag. */
export const findMissingEnd = (text: string, opening: Line): Pick<Fence, 'mark' | 'indent'> =>
  readFence(opening.text) ?? { mark: readCodeTag(text, opening) ? '</code>' : endTagOf(opening.text), indent: 0 };

/**
 * Returns the line that begins at `start`. If a code block begins in the middle of the line, as in "So: ```python",
 * returns only the text before the code block. An unfinished line is returned whole, because the next words may show
 * that the "```" marks only a few words as code, as in "Use ```cd``` here".
 */
export function proseLineAt(text: string, start: number): Line {
  const line = lineAt(text, start);
  if (text[line.end - 1] !== '\n') return line;
  const tag = findLateCodeTag(text, line);
  const code = tag === -1 ? findLateFence(line.text) : tag;
  return code === -1 ? line : { text: line.text.slice(0, code), start, end: start + code };
}

// Fences

export interface Fence {
  mark: string;
  lang: string;
  indent: number;
  /** The first line of the code, if it stands beside the opening fence, as in "```sql SELECT *". */
  firstLine: string;
}

/** What can describe the code beside its fence, after the language. Any other text there belongs to the code. */
const DESCRIPTIONS = [
  // One word, such as "main.py", or nothing.
  /^[\w.:,+#/[\]-]*$/,
  // A path with other characters, as in "```tsx:app/(main)/page.tsx" and "```tsx app/(main)/page.tsx".
  /^:\S/,
  /^\S*\.\w+$/,
  // The name of a file with code, as in "```python: main.py" and "```python (main.py)". Without the list of endings,
  // the code would lose its first line in "```Total: 12.50" and "```Website: example.com".
  /^(?:: |\()[^\s:@]*\.(?:[chr]|cpp|css?|go|html?|java|json|[jt]sx?|kt|md|php|py|rb|rs|sh|sql|swift|txt|vue|xml|ya?ml)\)?$/i,
  // The lines to mark, as in "{1,3}", or a request to number them. A word can stand before.
  /^(?:\S+ )?(?:showLineNumbers|\{[\d, -]+\})/,
  // Settings, as in "{r setup}" and `title="Main"`.
  /^\{[\w.=#][^:;"}]*["}]/,
  /^[\w-]+=/,
];

export function readFence(line: string): Fence | undefined {
  // The name of a language has Latin letters. A single word in another script can also be a label, as in "```код".
  const match = /^[ \t]*(`{3,}|~{3,})[ \t]*([\p{L}\p{M}\p{N}+#-]+(?=\s*$)|[a-z\d+#-]*)/iu.exec(line);
  if (!match) return undefined;
  const [opening, mark = '', name = ''] = match;
  const rest = line.slice(opening.length);
  if (mark.startsWith('`') && rest.includes('`')) return undefined;
  const beside = rest.trim();
  // A URL belongs to the code, and so does the "[" with which JSON begins.
  const isDescribed = !/^(?::\/\/|\[$)/.test(beside) && DESCRIPTIONS.some((pattern) => pattern.test(beside));
  // In "```print(a)", the code itself begins with a word.
  const lang = isDescribed || /^\s/.test(rest) ? name : '';
  const firstLine = isDescribed ? '' : `${(name + rest).slice(lang.length).trimStart()}\n`;
  return { mark, lang: languageOf(lang), indent: indentOf(line), firstLine };
}

function languageOf(name: string): string {
  const lang = name.toLowerCase();
  // The language becomes part of a class name. If it could contain a space, an answer could choose any of our classes.
  return /^[\p{L}\p{M}\p{N}+#.-]*$/u.test(lang) ? (LANGUAGE_NAMES.get(lang) ?? lang) : '';
}

/**
 * Returns where in a line a code fence opens after other words, as in "Here it is: ```python", or -1. A fence without a
 * language needs a space before it, otherwise it may be a closing fence.
 */
function findLateFence(line: string): number {
  const last = line.lastIndexOf('```');
  const lang = line.slice(last + 3).trim();
  // A file name can follow the language, as in "```python:main.py", but "```https://…" is text.
  if (last === -1 || !/^(?:[\w+#-]+(?::(?!\/\/)[^\s`]+)?)?$/.test(lang)) return -1;
  const start = startOfRun(line, last, '`');
  const before = line.slice(0, start).trimEnd();
  if (before === '' || before.endsWith('`') || (before.length === start && lang === '')) return -1;
  return countFences(before) % 2 === 0 ? start : -1;
}

/** Returns the code fence that a line of a list opens, at its start or after other words. */
export const readListFence = (line: string): Fence | undefined =>
  readFence(line) ?? readFence(line.slice(findLateFence(line)));

/** Returns where a run of one character begins. The run ends at `end`. */
function startOfRun(line: string, end: number, character: string): number {
  let start = end;
  while (start > 0 && line[start - 1] === character) start -= 1;
  return start;
}

const countFences = (line: string): number => line.match(/`{3,}/g)?.length ?? 0;

/** Matches the start of a comment, such as "///" and " *", without any words after it. */
const COMMENT_SIGN = /^\s*(?:\/\/[/!]?|\/\*\*|\*|#+'?|---?|;;+|%+)\s*$/;

/**
 * Returns where in a line of code the closing fence begins, or -1. The fence may follow the last words of the code. But
 * after the sign of a comment, it belongs to an example in the comment.
 */
export function findFenceEnd(line: string, mark: string): number {
  const end = line.trimEnd();
  const character = mark.charAt(0);
  const start = startOfRun(end, end.length, character);
  if (end.length - start < mark.length) return -1;
  if (isBlank(end.slice(0, start))) return 0;
  return character === '`' && countFences(end) % 2 === 1 && !COMMENT_SIGN.test(end.slice(0, start)) ? start : -1;
}

/** Returns where a block of code ends, including its closing fence. */
export function endOfFence(text: string, start: number, mark: string): number {
  for (let position = start; position < text.length; ) {
    const line = lineAt(text, position);
    if (findFenceEnd(line.text, mark) !== -1) return line.end;
    position = line.end;
  }
  return text.length;
}

function readFencedCode(text: string, opening: Line, fence: Fence): FoundCode {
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
  const code = fence.firstLine + removeCodeIndent(text.slice(opening.end, codeEnd), fence.indent);
  return { code: { lang: fence.lang, text: code, isOpen }, end };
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
  const rest = line.text.slice(codeStart);
  // A space after the tag means that the text is about the tag, unless the tag has a language and begins its line.
  const goesOn = hasLanguage
    ? place === 0 || !/^\s+\S/.test(rest)
    : /^(?:\s*$|[^\s,.:;)`])/.test(rest) && hasPlainCodeEnd(text, line.start + codeStart);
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

function readTaggedCode(text: string, { lang, codeStart }: { lang: string; codeStart: number }): FoundCode {
  const end = text.indexOf('</code>', codeStart);
  const code = decodeCode(text.slice(codeStart, end === -1 ? undefined : end)).replace(/^[ \t]*\r?\n/, '');
  let next = end === -1 ? text.length : end + '</code>'.length;
  while (text[next] === ' ') next += 1;
  return { code: { lang, text: code, isOpen: end === -1 }, end: next };
}

// Indented code

/**
 * Returns the code without a fence that begins in this line, and where it ends. Some models mark code only by its
 * indent. An indented formula isn't code.
 */
export function readIndentedCode(text: string, line: Line): FoundCode | undefined {
  if (indentOf(line.text) < CODE_INDENT || /^\s*(?:\$\$|\\\[)/.test(line.text)) return undefined;
  const lineBefore = text.slice(text.lastIndexOf('\n', line.start - 2) + 1, line.start);
  if (line.start !== 0 && !isBlank(lineBefore)) return undefined;
  const end = endOfIndentedCode(text, line);
  const code = removeCodeIndent(text.slice(line.start, end), CODE_INDENT);
  return { code: { lang: '', text: code, isOpen: false }, end };
}

function endOfIndentedCode(text: string, first: Line): number {
  let last = first;
  for (let line: Line | undefined = first; line && indentOf(line.text) >= CODE_INDENT; ) {
    last = line;
    line = nextNonBlankLine(text, line.end);
  }
  return last.end;
}

// Web pages and drawings without a fence

/** Some models answer with a web page that has no code fence around it. */
const isWebPage = (line: string): boolean => /^\s*<(?:!doctype html|html)[\s>]/i.test(line);

const isSvg = (line: string): boolean => /^\s*<svg[\s>]/i.test(line);

const endTagOf = (page: string): string => (isSvg(page) ? '</svg>' : '</html>');

function readWebPage(text: string, opening: Line): FoundCode {
  const endTag = endTagOf(opening.text);
  let position = opening.start;
  let isOpen = true;
  while (isOpen && position < text.length) {
    const line = lineAt(text, position);
    position = line.end;
    isOpen = !line.text.slice(-40).trimEnd().toLowerCase().endsWith(endTag);
  }
  return { code: { lang: 'html', text: text.slice(opening.start, position), isOpen }, end: position };
}
