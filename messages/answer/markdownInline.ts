// Parses the text within a paragraph, a table cell or a heading: emphasis, code, formulas, links and numbered sources.
// The result is data without markup, so nothing in an answer can run as code.
//
// A mark is what begins or ends a formatted part, such as "**", "~~" or "<b>". The search for each end mark remembers
// its last result, so that the time grows only in proportion to the length of the text, even if the text is hostile.
import { createStackedMarksLimiter } from '~/foundation/format/limitStackedMarks';
import { decodeCode, decodeEntities, decodeEntity, ENTITY } from './entities';
import { isDisplayedFormula, isFormula, isFormulaInWords, isPlausibleMath, isSentence } from './formulas/formulaText';
import { addressInAnswerAt, linkTargetAt } from './webAddress';

type InlineMark = 'strong' | 'em' | 's' | 'u' | 'sub' | 'sup' | 'mark' | 'kbd';

/** A piece of text: plain text, formatted text, code, a formula, a link, a source number or a line break. */
export type InlinePiece =
  | string
  | { kind: 'mark'; mark: InlineMark; children: InlinePiece[] }
  | { kind: 'code'; text: string }
  | { kind: 'formula'; source: string; isDisplayed: boolean; isArriving?: true }
  | { kind: 'link'; address: string; label: string }
  | { kind: 'source'; number: number; address?: string }
  | { kind: 'break' };

/** What `parseInline` has to know about a text: whether it still grows, and whether it is in a table. */
export interface InlineOptions {
  /**
   * The text still grows at its end. So unfinished emphasis or code there is shown as if it were complete, and space is
   * reserved for an unfinished formula.
   */
  isOpen?: boolean;
  /**
   * The text is in a table cell. There, a "$" usually means money, so the text between two "$" is a formula only if it
   * looks like mathematics. Lists and links may be written as HTML.
   */
  isCell?: boolean;
}

/** Nobody nests emphasis deeper than this. The limit keeps the parser fast when a text consists only of marks. */
const DEEPEST_MARKS = 16;

const SPECIAL = /[\\`$*_~[!<&]|https?:\/\//gi;
const SOURCE_NUMBER = /\[(\d{1,4})\]/y;
/** The label may contain brackets itself, as in "[arr[0] explained]". */
const LINK_LABEL = /\[((?:[^[\]]|\[[^[\]]{0,100}\]){1,1000})\]/y;
const TAG = /<(\/?)([a-z]{1,6})(?: lang="[^"<>]{0,30}")? ?\/?>/iy;
/** In a table cell, which has room for neither markdown lists nor paragraphs, models also write other HTML. */
const CELL_TAG = /<(\/?)([a-z][a-z\d]{0,9})(\s[^<>]{0,2000})?\/?>/iy;

const TAG_MARKS = new Map<string, InlineMark>([
  ['b', 'strong'],
  ['strong', 'strong'],
  ['i', 'em'],
  ['em', 'em'],
  ['s', 's'],
  ['del', 's'],
  ['u', 'u'],
  ['sub', 'sub'],
  ['sup', 'sup'],
  ['mark', 'mark'],
  ['kbd', 'kbd'],
]);

/** The HTML tags of a table cell that begin and end a line. */
const LINE_TAGS = new Set(['ul', 'ol', 'li', 'p']);
/** The HTML tags that aren't shown in a table cell, only the text between them. */
const UNSEEN_TAGS = new Set(
  'a abbr article big blockquote center cite dd details div dl dt figure font h1 h2 h3 h4 h5 h6 hr img ins label pre q section small span strike summary table tbody td th thead tr'.split(
    ' ',
  ),
);
const BULLET = '• ';

/** An opening mark whose end may follow. Until the end is found, the result contains the mark as it was typed. */
interface Opener {
  /** "*", "_", "~" or the name of a tag. */
  name: string;
  count: number;
  place: number;
}

/** Splits the text of a paragraph, a heading or a table cell into formatted pieces. */
export function parseInline(text: string, options: InlineOptions = {}): InlinePiece[] {
  return new InlineParser(text, options).read();
}

class InlineParser {
  private readonly pieces: InlinePiece[] = [];
  private openers: Opener[] = [];
  private position = 0;
  /** For each end mark, the place where it was last found. */
  private readonly found = new Map<string, number>();
  private lastWord?: number;
  private hasWordsBesidesTags?: boolean;

  constructor(
    private readonly text: string,
    private readonly options: InlineOptions,
  ) {}

  read(): InlinePiece[] {
    const { text } = this;
    while (this.position < text.length) {
      const next = matchAt(SPECIAL, text, this.position)?.index ?? text.length;
      this.addText(text.slice(this.position, next));
      this.position = next;
      if (next < text.length && !this.readSpecial()) {
        this.addPiece(text.charAt(next));
        this.position = next + 1;
      }
    }
    if (this.options.isOpen) this.closeAll();
    if (this.options.isCell) this.removeLineEnd();
    return limitStackedMarksInPieces(joinTexts(this.pieces));
  }

  private addPiece(piece: InlinePiece): void {
    this.pieces.push(piece);
  }

  private addText(text: string): void {
    if (text === '') return;
    // Emphasis can't continue on the next line, so that a single mark changes nothing further down.
    if (text.includes('\n')) this.openers = [];
    this.pieces.push(text);
  }

  private take(piece: InlinePiece, end: number): true {
    this.pieces.push(piece);
    this.position = end;
    return true;
  }

  /** Returns the next place of a mark, or -1. */
  private find(mark: string, from: number): number {
    const known = this.found.get(mark);
    if (known !== undefined && (known === -1 || known >= from)) return known;
    const place = this.text.indexOf(mark, from);
    this.found.set(mark, place);
    return place;
  }

  private readSpecial(): boolean {
    switch (this.text.charAt(this.position)) {
      case '\\':
        return this.readBackslash();
      case '`':
        return this.readCode();
      case '$':
        return this.readDollar();
      case '*':
      case '_':
      case '~':
        return this.readEmphasis();
      case '!':
        // The server of an external picture would learn who reads the answer, so the picture is only shown as a link.
        return this.text.charAt(this.position + 1) === '[' && this.readLink(this.position + 1);
      case '[':
        return this.readSourceNumber() || this.readLink(this.position);
      case '<':
        return this.readTag();
      case '&':
        return this.readEntity();
      default:
        return this.readAddress(this.position);
    }
  }

  private readBackslash(): boolean {
    const next = this.text.charAt(this.position + 1);
    if (next === '(') return this.readFormula('\\)', false);
    if (next === '[') return this.readFormula('\\]', true);
    if (next === '\n') return this.take({ kind: 'break' }, this.position + 2);
    return /[!-/:-@[-`{-~]/.test(next) && this.take(next, this.position + 2);
  }

  private readFormula(closing: string, isDisplayed: boolean): boolean {
    const start = this.position + 2;
    const end = this.find(closing, start);
    if (end === -1) return this.readArrivingFormula(start, isDisplayed);
    const source = this.text.slice(start, end);
    if (source.trim() === '' || (!isDisplayed && this.options.isCell && !isPlausibleMath(source))) return false;
    return this.take({ kind: 'formula', source, isDisplayed }, end + closing.length);
  }

  /** Reserves space for a formula whose end hasn't arrived yet, instead of showing half of its TeX source. */
  private readArrivingFormula(start: number, isDisplayed: boolean): boolean {
    if (!this.options.isOpen) return false;
    return this.take(
      { kind: 'formula', source: this.text.slice(start), isDisplayed, isArriving: true },
      this.text.length,
    );
  }

  private readDollar(): boolean {
    const dollars = '$'.repeat(this.runLength('$'));
    const start = this.position + dollars.length;
    if (dollars === '$' && this.readInlineFormula(start)) return true;
    if (dollars === '$$' && this.readDisplayedFormula(start)) return true;
    // All other dollars stay text. For example, "$$$" is the price level of a restaurant.
    return this.take(dollars, start);
  }

  private readDisplayedFormula(start: number): boolean {
    const end = this.findDollars('$$', start);
    const source = this.text.slice(start, end === -1 ? undefined : end);
    if (end === -1) return this.isFormulaArriving(source) && this.readArrivingFormula(start, true);
    if (!isDisplayedFormula(source, this.text.charAt(end + 2))) return false;
    return this.take({ kind: 'formula', source, isDisplayed: true }, end + 2);
  }

  /** Returns whether the text after a "$$" can still become a formula, even after a few words: "Gross margin = …". */
  private isFormulaArriving(source: string): boolean {
    if (!isSentence(source)) return true;
    const lineStart = this.text.lastIndexOf('\n', this.position) + 1;
    const isFirst = this.text.slice(lineStart, this.position).trim() === '';
    return isFirst && (isFormulaInWords(source) || /^[ \t]*\r?\n.{0,40}$/.test(source));
  }

  private readInlineFormula(start: number): boolean {
    const end = this.findDollars('$', start);
    const lineEnd = this.find('\n', start);
    if (end === -1 || (lineEnd !== -1 && lineEnd < end)) return false;
    const source = this.text.slice(start, end);
    const before = this.text.slice(Math.max(0, start - 3), start - 1);
    // At the end of a growing text, it isn't known yet what will follow the closing "$". A letter is assumed, because
    // the text may become "$HOME/$USER", which isn't a formula.
    const after = this.text.charAt(end + 1) || (this.options.isOpen ? 'a' : '');
    if (source.trim() === '' || !isFormula(source, before, after)) return false;
    if (this.options.isCell && !isPlausibleMath(source)) return false;
    return this.take({ kind: 'formula', source, isDisplayed: false }, end + 1);
  }

  /** Returns the next place of a "$" or "$$" that has no backslash before it, or -1. */
  private findDollars(mark: string, from: number): number {
    let place = this.find(mark, from);
    while (place !== -1 && this.isEscaped(place)) place = this.find(mark, place + 1);
    return place;
  }

  /** Returns whether a backslash escapes the "$". Two backslashes don't, because they are a line break in TeX. */
  private isEscaped(place: number): boolean {
    let start = place;
    while (this.text.charAt(start - 1) === '\\') start--;
    return (place - start) % 2 === 1;
  }

  private readCode(): boolean {
    const ticks = this.runLength('`');
    const mark = '`'.repeat(ticks);
    const start = this.position + ticks;
    let end = this.find(mark, start);
    // A run of backticks that is longer than the opening one doesn't end the code.
    while (end !== -1 && this.text.charAt(end + ticks) === '`') {
      let next = end + ticks;
      while (this.text.charAt(next) === '`') next++;
      end = this.find(mark, next);
    }
    if (end === -1) {
      const rest = this.text.slice(start);
      if (this.options.isOpen && !rest.includes('\n')) return this.take({ kind: 'code', text: rest }, this.text.length);
      return this.take(mark, start);
    }
    const code = this.text.slice(start, end);
    const isPadded = code.startsWith(' ') && code.endsWith(' ') && code.trim() !== '';
    return this.take({ kind: 'code', text: isPadded ? code.slice(1, -1) : code }, end + ticks);
  }

  private runLength(character: string): number {
    let end = this.position;
    while (this.text.charAt(end) === character) end++;
    return end - this.position;
  }

  // Emphasis

  private readEmphasis(): boolean {
    const name = this.text.charAt(this.position);
    const count = this.runLength(name);
    const before = this.text.charAt(this.position - 1);
    const after = this.text.charAt(this.position + count);
    this.position += count;

    let canOpen = after !== '' && !/\s/.test(after);
    let canClose = before !== '' && !/\s/.test(before);
    // Four or more marks are a gap to fill in, as in "Name: ____". Of "~", only "~~" formats the text.
    if (count > 3 || (name === '~' && count !== 2)) canOpen = canClose = false;
    if (name === '_' || count === 1) {
      // The marks in snake_case and 2*3 aren't emphasis.
      canOpen &&= !isWordCharacter(before);
      canClose &&= !isWordCharacter(after);
    }
    // The marks in 2**3 aren't emphasis either.
    if (/[\w)\]]/.test(before) && /\d/.test(after)) canOpen = false;

    const left = canClose ? this.closeEmphasis(name, count) : count;
    if (left === 0) return true;
    if (canOpen) this.open({ name, count: left, place: this.pieces.length });
    this.addPiece(name.repeat(left));
    return true;
  }

  /** Ends emphasis at a run of marks. Returns how many of these marks have no opening mark. */
  private closeEmphasis(name: string, count: number): number {
    let left = count;
    while (left > 0) {
      const opener = this.findOpener(name);
      if (!opener) return left;
      const width = opener.count >= 2 && left >= 2 ? 2 : 1;
      const mark = name === '~' ? 's' : width === 2 ? 'strong' : 'em';
      const children = this.pieces.splice(opener.place + 1);
      if (children.length === 0) {
        this.openers.push(opener);
        return left;
      }
      left -= width;
      opener.count -= width;
      if (opener.count > 0) {
        this.pieces[opener.place] = name.repeat(opener.count);
        this.openers.push(opener);
      } else this.pieces.pop();
      this.addPiece({ kind: 'mark', mark, children: joinTexts(children) });
    }
    return 0;
  }

  private open(opener: Opener): void {
    if (this.openers.length < DEEPEST_MARKS) this.openers.push(opener);
  }

  /** Finds the latest opening mark with this name, and removes it and all later ones, which have no end. */
  private findOpener(name: string): Opener | undefined {
    for (let index = this.openers.length - 1; index >= 0; index--) {
      const opener = this.openers[index];
      if (opener?.name !== name) continue;
      this.openers.length = index;
      return opener;
    }
    return undefined;
  }

  private closeAll(): void {
    for (let opener = this.openers.pop(); opener; opener = this.openers.pop()) {
      const mark = TAG_MARKS.get(opener.name) ?? (opener.name === '~' ? 's' : opener.count >= 2 ? 'strong' : 'em');
      const children = joinTexts(this.pieces.splice(opener.place + 1));
      this.pieces.pop();
      if (children.length > 0) this.addPiece({ kind: 'mark', mark, children });
    }
    // The text may end with the first half of an end mark, which must not be shown.
    const last = this.pieces.at(-1);
    if (last === '*' || last === '**' || last === '~' || last === '~~') this.pieces.pop();
  }

  // Links

  private readSourceNumber(): boolean {
    const match = matchAt(SOURCE_NUMBER, this.text, this.position);
    if (!match) return false;
    const number = Number(match[1]);
    const end = this.position + match[0].length;
    const target = linkTargetAt(this.text, end);
    if (target) return this.take({ kind: 'source', number, address: target.address }, target.end);
    return this.take({ kind: 'source', number }, end);
  }

  private readLink(bracket: number): boolean {
    const label = matchAt(LINK_LABEL, this.text, bracket)?.[1];
    if (!label) return false;
    const labelEnd = bracket + 1 + label.length;
    const target = linkTargetAt(this.text, labelEnd + 1);
    if (target) {
      const { address, end } = target;
      return this.take({ kind: 'link', address, label: plainLabel(label) }, end);
    }
    return this.isArrivingTarget(labelEnd + 1) && this.take(plainLabel(label), this.text.length);
  }

  /** Returns whether the text ends within the address that begins at this bracket. */
  private isArrivingTarget(bracket: number): boolean {
    if (!this.options.isOpen || !/^\((?:h|$)/.test(this.text.slice(bracket, bracket + 2))) return false;
    this.lastWord ??= this.text.search(/[\s)][^\s)]*$/) + 1;
    return bracket >= this.lastWord;
  }

  private readAddress(start: number): boolean {
    const address = addressInAnswerAt(this.text, start);
    if (!address) return false;
    return this.take({ kind: 'link', address, label: address }, start + address.length);
  }

  // Tags and entities

  private readTag(): boolean {
    if (/^<https?:/i.test(this.text.slice(this.position, this.position + 7))) {
      const isLink = this.readAddress(this.position + 1);
      if (isLink && this.text.charAt(this.position) === '>') this.position++;
      return isLink;
    }
    const match = matchAt(this.options.isCell ? CELL_TAG : TAG, this.text, this.position);
    if (!match) return false;
    const end = this.position + match[0].length;
    const name = match[2]?.toLowerCase() ?? '';
    if (name === 'br') return this.take({ kind: 'break' }, end);
    if (name === 'code' && !match[1]) return this.readCodeElement(end);
    const mark = TAG_MARKS.get(name);
    if (!mark) return Boolean(this.options.isCell) && this.readCellTag(match, name, end);
    if (!match[1]) {
      this.open({ name, count: 1, place: this.pieces.length });
      return this.take(match[0], end);
    }
    const opener = this.findOpener(name);
    if (!opener) return false;
    const children = joinTexts(this.pieces.splice(opener.place + 1));
    this.pieces.pop();
    return this.take({ kind: 'mark', mark, children }, end);
  }

  /** Reads a tag that only structures the text of a table cell, such as "<li>" or "<span>". */
  private readCellTag([, slash, , attributes = '']: RegExpExecArray, name: string, end: number): boolean {
    const isLine = LINE_TAGS.has(name);
    if (!isLine && !UNSEEN_TAGS.has(name)) return false;
    // In a table that explains HTML, tags stand alone, and are words.
    const isMarkup = this.options.isOpen || ((attributes !== '' || this.find('</', 0) !== -1) && this.hasWords());
    if (!isMarkup) return false;
    if (name === 'a' && this.readAnchor(attributes, end)) return true;
    this.position = end;
    if (isLine && this.pieces.at(-1) !== BULLET) {
      this.removeLineEnd();
      if (this.pieces.length > 0) this.addPiece({ kind: 'break' });
    }
    if (name === 'li' && !slash) this.addPiece(BULLET);
    return true;
  }

  /** Returns whether the text contains more than tags. */
  private hasWords(): boolean {
    this.hasWordsBesidesTags ??= /\S/.test(this.text.replace(/<[^<>]*>/g, ''));
    return this.hasWordsBesidesTags;
  }

  /** Reads a link that is written as HTML. It must lead to the same places as one that is written as markdown. */
  private readAnchor(attributes: string, start: number): boolean {
    const [, address = ''] = /\shref="([^"]*)"/i.exec(attributes) ?? [];
    const target = linkTargetAt(`(${decodeEntities(address)})`, 0);
    const end = target ? this.find('</a>', start) : -1;
    if (!target || end === -1) return false;
    const label = decodeEntities(this.text.slice(start, end).replace(/<[^<>]*>/g, '')).trim();
    return this.take({ kind: 'link', address: target.address, label: plainLabel(label) || target.address }, end + 4);
  }

  /** Removes blanks and a line break from the end of what was read. */
  private removeLineEnd(): void {
    const isBlankText = (piece?: InlinePiece) => typeof piece === 'string' && piece.trim() === '';
    while (isBlankText(this.pieces.at(-1))) this.pieces.pop();
    const last = this.pieces.at(-1);
    if (typeof last === 'object' && last.kind === 'break') this.pieces.pop();
  }

  private readCodeElement(start: number): boolean {
    const end = this.find('</code>', start);
    if (end === -1) return false;
    return this.take({ kind: 'code', text: decodeCode(this.text.slice(start, end)) }, end + '</code>'.length);
  }

  private readEntity(): boolean {
    const entity = matchAt(ENTITY, this.text, this.position)?.[0];
    const character = entity && decodeEntity(entity);
    return Boolean(character) && this.take(character as string, this.position + (entity?.length ?? 0));
  }
}

function matchAt(pattern: RegExp, text: string, position: number): RegExpExecArray | null {
  pattern.lastIndex = position;
  return pattern.exec(text);
}

const isWordCharacter = (character: string): boolean => /[\p{L}\p{N}]/u.test(character);

const plainLabel = (label: string): string => label.replace(/[*`]/g, '');

/** Limits how many accents one letter can have, even if they are in several pieces or written as HTML entities. */
function limitStackedMarksInPieces(pieces: InlinePiece[]): InlinePiece[] {
  const cut = createStackedMarksLimiter();
  const cutPiece = (piece: InlinePiece): InlinePiece => {
    if (typeof piece === 'string') return cut(piece);
    if (piece.kind === 'mark') return { ...piece, children: piece.children.map(cutPiece) };
    if (piece.kind === 'link') return { ...piece, label: cut(piece.label) };
    return piece.kind === 'code' ? { ...piece, text: cut(piece.text) } : piece;
  };
  return pieces.map(cutPiece);
}

function joinTexts(pieces: InlinePiece[]): InlinePiece[] {
  const joined: InlinePiece[] = [];
  for (const piece of pieces) {
    const last = joined.at(-1);
    if (typeof piece === 'string' && typeof last === 'string') joined[joined.length - 1] = last + piece;
    else joined.push(piece);
  }
  return joined;
}
