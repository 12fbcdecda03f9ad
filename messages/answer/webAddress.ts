// Finds web addresses in what people and models write. Every text that may become a link is read here, so that each
// address leads where it says. The time that it takes grows with the text, whatever the text is.
import { parseUrl } from '~/foundation/format/safeHref';

/**
 * Ends at the first character that no host has: with the "»" or "—" behind it, it would be somebody else's. A last part
 * that begins in Latin letters ends with them, since many languages set no blank behind an address.
 */
const ORIGIN = /https?:\/\/(?:[\p{L}\p{N}\p{M}_-]+\.)*(?:[a-z\d]+(?:-+[a-z\d]+)*|[\p{L}\p{N}\p{M}-]+)(?::\d{1,5})?/iuy;
/** Quotation marks, the punctuation of East Asian texts and signs that only turn the text around end a path. */
const PATH_PIECE =
  /[^\s<>"`«»“”„‘’…、。，；：！？（）「」『』【】《》()[\]{}\u200b\u200e\u200f\u202a-\u202e\u2060-\u2069]+/uy;
const BRACKETS = new Map([
  ['(', { kind: 'round', step: 1 }],
  [')', { kind: 'round', step: -1 }],
  ['[', { kind: 'square', step: 1 }],
  [']', { kind: 'square', step: -1 }],
  ['{', { kind: 'curly', step: 1 }],
  ['}', { kind: 'curly', step: -1 }],
]);
/** They belong to the sentence when nothing follows them. */
const CLOSING_MARKS = new Set(`.,;:!?'*_|([{`);

/** What stands in the brackets behind a link's label. It may hold brackets of its own. */
export const LINK_TARGET = /\((https?:\/\/(?:[^\s()]|\([^\s()]*\))+)(?:\s+"[^"\n]{0,300}")?\)/iy;

function matchAt(pattern: RegExp, text: string, position: number): RegExpExecArray | null {
  pattern.lastIndex = position;
  return pattern.exec(text);
}

function originAt(text: string, start: number): string | undefined {
  const origin = matchAt(ORIGIN, text, start)?.[0];
  // Before an "@" stands a name, and the host behind it.
  return origin && text.charAt(start + origin.length) !== '@' ? origin : undefined;
}

/** Where an address ends whose path, if it has one, begins here. A closing bracket belongs to it when it has a partner. */
export function endOfAddress(text: string, pathStart: number): number {
  let end = pathStart;
  if (!/[/?#]/.test(text.charAt(pathStart))) return end;
  const open = new Map<string, number>();
  while (end < text.length) {
    end += matchAt(PATH_PIECE, text, end)?.[0].length ?? 0;
    const bracket = BRACKETS.get(text.charAt(end));
    const depth = bracket ? (open.get(bracket.kind) ?? 0) + bracket.step : -1;
    if (!bracket || depth < 0) break;
    open.set(bracket.kind, depth);
    end++;
  }
  return withoutClosingMarks(text, pathStart, end);
}

/** Also without the number of a source, as in "https://a.io/x[1]." */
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

/** The address that begins here, as it stands in a sentence. */
export function addressAt(text: string, start: number): string | undefined {
  const origin = originAt(text, start);
  return origin && text.slice(start, endOfAddress(text, start + origin.length));
}

/** The address of a link whose label ends before this bracket, and where the link ends. */
export function linkTargetAt(text: string, bracket: number): { address: string; end: number } | undefined {
  const [whole, address = ''] = matchAt(LINK_TARGET, text, bracket) ?? [];
  const origin = originAt(address, 0);
  if (!whole || !origin || !/^[/?#]?$/.test(address.charAt(origin.length))) return undefined;
  return { address, end: bracket + whole.length };
}

interface FoundAddress {
  address: string;
  start: number;
  /** Where the text goes on. */
  end: number;
}

export function findAddresses(text: string): FoundAddress[] {
  const found: FoundAddress[] = [];
  const scheme = /https?:\/\//gi;
  for (let match = scheme.exec(text); match; match = scheme.exec(text)) {
    const start = match.index;
    const target = text.startsWith('](', start - 2) ? linkTargetAt(text, start - 1) : undefined;
    const address = target?.address ?? addressAt(text, start);
    if (!address) continue;
    scheme.lastIndex = start + address.length;
    found.push({ address, start, end: scheme.lastIndex });
  }
  return found;
}

/** Whether a line is an address and nothing else. */
export const isAddress = (line: string): boolean => line !== '' && addressAt(line, 0) === line;

/** As the browser reads it: whatever signs it is written with, one host has one name. */
function hostOf(address: string): string {
  const host = parseUrl(address)?.hostname ?? address.toLowerCase();
  return host.replace(/^www\.|\.$/g, '');
}

/** A host that nothing but a path follows. Ends as words do: "e.g." and "GPT-4.1" are none. */
const BARE_ADDRESS =
  /^[^\p{L}\p{N}]*(?:[a-z]+:?\s*\/\/\s*)?(?:[^\s@/]+@)?((?:[\p{L}\p{N}\p{M}_-]+\.)+(?:xn--[a-z\d-]+|\p{L}[\p{L}\p{M}]+))(?::\d+)?(?:\s*[/\\?#›⁄∕⧸╱].*|[^\p{L}\p{N}]*)$/isu;
/** As people type them without a scheme. Names of files and programs end otherwise, as in "index.html" and "os.path". */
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
/** "J.K.Rowling", "README.md", and "main.py": sites that end so have another part before it. */
const NO_HOST =
  /^(?:(?:\p{Lu}\.)+\p{Lu}\p{Ll}{3,}|[\p{Lu}_-]+\.md|[^.]+\.(?:py|sh)|ASP\.NET|System\.(?:IO|Net)|java\.(?:io|net))$/u;
/** "df.info()": methods whose names sites end with as well. A site with brackets behind it stays one. */
const CALL = /^\w+\.(?:at|by|do|eq|g[et]|group|id|in|info|is|l[et]|ne|to|today|watch)\(\)$/;

/** The host that a label reads as, without a scheme. */
function bareHost(label: string): string | undefined {
  const host = BARE_ADDRESS.exec(label)?.[1];
  if (!host || NO_HOST.test(host) || CALL.test(label)) return undefined;
  return isLikelyTopLevelDomain(host.slice(host.lastIndexOf('.') + 1).toLowerCase())
    ? hostOf(`https://${host}`)
    : undefined;
}

/**
 * Whether a label reads as the address of another site than the one that its link leads to. A name among other words, as
 * in "example.com docs", says what the link is about; alone, it may also stand for a part of its site.
 */
export function isMisleadingLabel(label: string, address: string): boolean {
  // Turned round, it reads as something else than it says.
  if (/[\u202d\u202e]/.test(label)) return true;
  // Also with dots and letters of other widths, and signs that can't be seen.
  const shown = label
    .replace(/[\p{DI}\p{Cf}]/gu, '')
    .normalize('NFKC')
    .replace(/[。܁܂ꓸ]/g, '.');
  const host = hostOf(address);
  const written = findAddresses(/^\s*www\./i.test(shown) ? `https://${shown.trimStart()}` : shown);
  if (written.some((other) => hostOf(other.address) !== host)) return true;
  // What stands far off or on another line is no other word of it.
  return shown.split(/\s{2,}|\n/).some((part) => {
    const named = bareHost(part);
    return named !== undefined && host !== named && !host.endsWith(`.${named}`);
  });
}

const LONGEST_LABEL = 40;

/**
 * Where a link's label is cut. A host is read from its end, so it is never cut within one. Behind a scheme it is the first
 * part; elsewhere any may read as one.
 */
export function shortLabelLength(label: string): number {
  const hostStart = label.slice(0, LONGEST_LABEL).search(/https?:\/\/\S*$|[^\s/\\?#]*$/i);
  const host = /^(?:https?:\/\/[/\\]*)?[^\s/\\?#]*/i.exec(label.slice(hostStart))?.[0] ?? '';
  const end = host.includes('.') ? Math.max(LONGEST_LABEL, hostStart + host.length) : LONGEST_LABEL;
  return Math.min(end, label.length);
}
