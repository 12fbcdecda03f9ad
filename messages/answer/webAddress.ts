// Finds web addresses in what users and models write. Every text that can become a link is read here, so that each link
// leads where it says. The time that this takes grows only in proportion to the length of the text, even if the text is
// hostile.
import { limitStackedMarks } from '~/foundation/format/limitStackedMarks';
import { parseUrl } from '~/foundation/format/safeHref';

/**
 * Matches the scheme and host of a URL, as in "https://example.com". The host ends before characters such as "»" and
 * "—". If it contained them, the link would lead to another site. After a Latin ending such as ".com", the host also
 * ends before letters of another script, because Chinese, for example, has no space between a URL and the next word.
 */
const ORIGIN = /https?:\/\/(?:[\p{L}\p{N}\p{M}_-]+\.)*(?:[a-z\d]+(?:-+[a-z\d]+)*|[\p{L}\p{N}\p{M}-]+)(?::\d{1,5})?/iuy;
/**
 * A path ends at quotation marks, at Asian and Arabic punctuation, and at invisible characters that change the text
 * direction.
 */
const PATH_CHARACTER =
  /[^\s<>"`«»“”„‘’…、。，；：！？（）「」『』【】《》،؛؟۔।()[\]{}\u200b\u200e\u200f\u202a-\u202e\u2060-\u2069]/.source;
const PATH_PIECE = new RegExp(`${PATH_CHARACTER}+`, 'uy');
/**
 * In a sentence, a path also ends where a Chinese, Japanese or Korean letter follows a Latin letter or a digit, because
 * these languages have no space between an address and the next word.
 */
const PATH_PIECE_IN_SENTENCE = new RegExp(
  `(?:(?!(?<=[a-z\\d])[\\p{sc=Han}\\p{sc=Hira}\\p{sc=Kana}\\p{sc=Hang}])${PATH_CHARACTER})+`,
  'iuy',
);
const BRACKETS = new Map([
  ['(', { kind: 'round', step: 1 }],
  [')', { kind: 'round', step: -1 }],
  ['[', { kind: 'square', step: 1 }],
  [']', { kind: 'square', step: -1 }],
  ['{', { kind: 'curly', step: 1 }],
  ['}', { kind: 'curly', step: -1 }],
]);
/** At the end of an address, these characters belong to the sentence around it. */
const CLOSING_MARKS = new Set(`.,;:!?'*_|([{`);

/** The address in the parentheses after a link's label. It may contain parentheses itself. */
export const LINK_TARGET = /\((https?:\/\/(?:[^\s()]|\([^\s()]*\))+)(?:\s+"[^"\n]{0,300}")?\)/iy;

function matchAt(pattern: RegExp, text: string, position: number): RegExpExecArray | null {
  pattern.lastIndex = position;
  return pattern.exec(text);
}

function originAt(text: string, start: number): string | undefined {
  const origin = matchAt(ORIGIN, text, start)?.[0];
  // The text before an "@" is a user name, and the host is the part after it.
  return origin && text.charAt(start + origin.length) !== '@' ? origin : undefined;
}

/**
 * Returns where an address ends. `pathStart` is the end of its host. A closing bracket belongs to the address only if
 * the address also contains the opening bracket.
 */
export function endOfAddress(text: string, pathStart: number, pathPiece = PATH_PIECE_IN_SENTENCE): number {
  let end = pathStart;
  if (!/[/?#]/.test(text.charAt(pathStart))) return end;
  const open = new Map<string, number>();
  while (end < text.length) {
    end += matchAt(pathPiece, text, end)?.[0].length ?? 0;
    const bracket = BRACKETS.get(text.charAt(end));
    const depth = bracket ? (open.get(bracket.kind) ?? 0) + bracket.step : -1;
    if (!bracket || depth < 0) break;
    open.set(bracket.kind, depth);
    end++;
  }
  return withoutClosingMarks(text, pathStart, end);
}

/** Returns where an address ends without punctuation and source numbers after it, as in "https://a.io/x[1]." */
function withoutClosingMarks(text: string, start: number, stop: number): number {
  let end = stop;
  while (end > start) {
    const number = /\[\d{1,4}\]$/.exec(text.slice(Math.max(start, end - 6), end));
    if (number) end -= number[0].length;
    else if (CLOSING_MARKS.has(text.charAt(end - 1))) end--;
    else break;
  }
  return end;
}

/** Returns the address that begins at `start`, without the punctuation of the sentence around it. */
export function addressAt(text: string, start: number, pathPiece?: RegExp): string | undefined {
  const origin = originAt(text, start);
  return origin && text.slice(start, endOfAddress(text, start + origin.length, pathPiece));
}

/**
 * Works like `addressAt`, but for the text of an AI model. There, an address between a space and the end of its line is
 * complete, even if it contains a Chinese letter after a digit.
 */
export function addressInAnswerAt(text: string, start: number): string | undefined {
  const whole = !/\S/.test(text.charAt(start - 1)) && addressAt(text, start, PATH_PIECE);
  return whole && /^[\r\n]?$/.test(text.charAt(start + whole.length)) ? whole : addressAt(text, start);
}

/** Returns a markdown link's address, and where the link ends. `bracket` is the place of the "(" after its label. */
export function linkTargetAt(text: string, bracket: number): { address: string; end: number } | undefined {
  const [whole, address = ''] = matchAt(LINK_TARGET, text, bracket) ?? [];
  const origin = originAt(address, 0);
  if (!whole || !origin || !/^[/?#]?$/.test(address.charAt(origin.length))) return undefined;
  return { address, end: bracket + whole.length };
}

interface FoundAddress {
  address: string;
  start: number;
  /** The place right after the address in the text. */
  end: number;
}

/** Returns all addresses in a text that begin with "http://" or "https://", with their places. */
export function findAddresses(text: string, readAddress = addressAt): FoundAddress[] {
  const found: FoundAddress[] = [];
  const scheme = /https?:\/\//gi;
  for (let match = scheme.exec(text); match; match = scheme.exec(text)) {
    const start = match.index;
    const target = text.startsWith('](', start - 2) ? linkTargetAt(text, start - 1) : undefined;
    const address = target?.address ?? readAddress(text, start);
    if (!address) continue;
    scheme.lastIndex = start + address.length;
    found.push({ address, start, end: scheme.lastIndex });
  }
  return found;
}

/** Returns whether a line contains an address and nothing else. */
export const isAddress = (line: string): boolean => line !== '' && addressAt(line, 0, PATH_PIECE) === line;

/** Returns the host as the browser reads it, because the same host can be written in several ways. */
function hostOf(address: string): string {
  const host = parseUrl(address)?.hostname ?? address.toLowerCase();
  return host.replace(/^www\.|\.$/g, '');
}

/**
 * Matches a label that looks like a host, with or without a path. The last part of a host has at least two letters, so
 * "e.g." and "GPT-4.1" don't match.
 */
const BARE_ADDRESS =
  /^[^\p{L}\p{N}]*(?=[\p{L}\p{N}])(?:[a-z]+:?\s*\/\/\s*)?(?:[^\s@/]+@)?((?:[\p{L}\p{N}\p{M}_-]+\.)+(?:xn--[a-z\d-]+|\p{L}[\p{L}\p{M}]+))(?::\d+)?(?:\s*[/\\?#›⁄∕⧸╱].*|[^\p{L}\p{N}]*)$/isu;
/**
 * The endings of sites whose addresses people type without a scheme. Names of files and programs end differently, as in
 * "index.html" and "os.path".
 */
export const COMMON_TOP_LEVEL_DOMAINS = new Set(
  `ae ai al am ar at au az be bg br by ca ch cl cn co cz cy de dk dz edu ee eg es eu fi fm fr ge gov gr hk hr hu ie il
  in int ir is it jp ke ki kr kz lt lu lv ma md me mil mt mx my ng nl no nu nz org ph pl pt ro rs ru sa se sg si sk th
  to tr tv tw ua uk us uz ve vn za com net biz cloud tech info shop site online app xyz dev io pro store space club
  guru life today world company group news center solutions agency digital expert marketing media network services
  systems consulting management finance bank education fitness healthcare rentals health music social blog design
  financial law partners security games video software insurance technical academy architect boutique builders cafe
  directory engineering guide institute lighting parts productions recipes restaurant salon style supply tools training
  vacations watch deals markets best fun estate`.split(/\s+/),
);
const isLikelyTopLevelDomain = (ending: string): boolean =>
  COMMON_TOP_LEVEL_DOMAINS.has(ending) ||
  /^(?:xn--.+|(?!js|ts|go|rb|kt|gz|cs|vb|hs|db|ui|nn|fc|pi|of|on|if|or|up|ip|os)[a-z]{2}|рф|рус|онлайн|сайт|москва|укр|бел|қаз|срб|мкд|бг)$/.test(
    ending,
  );
/**
 * Matches names that look like a host but aren't one, such as "J.K.Rowling", "README.md" and "main.py". A host with one
 * more part, such as "www.example.py", doesn't match.
 */
export const NO_HOST =
  /^(?:(?:\p{Lu}\.)+\p{Lu}\p{Ll}{3,}|[\p{Lu}_-]+\.md|[^.]+\.(?:py|sh)|ASP\.NET|System\.(?:IO|Net)|java\.(?:io|net))$/u;
/**
 * Matches calls of methods whose names are also endings of sites, such as "df.info()". Another label with "()", such as
 * "example.com()", is still read as a host.
 */
const CALL = /^\w+\.(?:at|by|do|eq|g[et]|group|id|in|info|is|l[et]|ne|to|today|watch)\(\)$/;

/** Returns the host that a label seems to name, even without a scheme. */
function bareHost(label: string): string | undefined {
  const host = BARE_ADDRESS.exec(label)?.[1];
  if (!host || NO_HOST.test(host) || CALL.test(label)) return undefined;
  return isLikelyTopLevelDomain(host.slice(host.lastIndexOf('.') + 1).toLowerCase())
    ? hostOf(`https://${host}`)
    : undefined;
}

/** Returns whether a link's label looks like the address of another site than the one that the link opens. */
export function isMisleadingLabel(label: string, address: string): boolean {
  // These characters reverse the text direction, so the user would read another address than the label contains.
  if (/[\u202d\u202e]/.test(label)) return true;
  // Replaces dots and letters of other widths by the usual ones, and removes invisible characters, so that the label is
  // checked as the user sees it. The accents are limited again, because the invisible characters may have divided them.
  const shown = limitStackedMarks(label.replace(/[\p{DI}\p{Cf}]/gu, ''))
    .normalize('NFKC')
    .replace(/[。܁܂ꓸ]/g, '.');
  const host = hostOf(address);
  const written = findAddresses(/^\s*www\./i.test(shown) ? `https://${shown.trimStart()}` : shown);
  if (written.some((other) => hostOf(other.address) !== host)) return true;
  // Returns true if the label names another site than the link opens. Text after a wide gap or on another line may look
  // like a separate label, so each part is checked. Two kinds of labels are allowed:
  // - "example.com docs": a host without "https://" or "www." among other words only says what the link is about.
  // - "example.com" for a link to "docs.example.com": only the subdomain is missing.
  return shown.split(/\s{2,}|\n/).some((part) => {
    const named = bareHost(part);
    return named !== undefined && host !== named && !host.endsWith(`.${named}`);
  });
}

const LONGEST_LABEL = 40;

/**
 * Returns how many characters of a link's label are shown. Long labels are cut off after `LONGEST_LABEL` characters. If
 * a host is at that place, the label is cut off after the host, because the end of a host says whose site it is. In a
 * label without "https://", each part with a dot counts as a host.
 */
export function shortLabelLength(label: string): number {
  const hostStart = label.slice(0, LONGEST_LABEL).search(/https?:\/\/\S*$|[^\s/\\?#]*$/i);
  const host = /^(?:https?:\/\/[/\\]*)?[^\s/\\?#]*/i.exec(label.slice(hostStart))?.[0] ?? '';
  const end = host.includes('.') ? Math.max(LONGEST_LABEL, hostStart + host.length) : LONGEST_LABEL;
  return Math.min(end, label.length);
}
