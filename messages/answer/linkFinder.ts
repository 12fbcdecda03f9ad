// Finds the web addresses in a text that a user has typed, with or without "https://". Runs on every text that is sent,
// so each step must take time in proportion to the length of the text.
import { addressAt, COMMON_TOP_LEVEL_DOMAINS, endOfAddress, isAddress, NO_HOST } from '~/messages/answer/webAddress';

// An address in an `href` attribute is part of the code that the user shows. The user doesn't want the service to read
// that page.
const QUOTED_REFERENCE = /href=(?:"[^"]*"|'[^']*'|`[^`]*`)/gi;
// Matches the beginning of an address: its scheme, or a whole host name without a scheme. A match never begins inside a
// host name. `cutAfterEnding` checks later whether the host name ends like an address.
const START = /(?<![\w-])(?:https?:\/\/|(?:[\w-]+\.)+[\w-]+)/gi;
/** An ending of two parts, such as "co.id". After the first part, any two letters are accepted as a country. */
const ENDING_OF_TWO_PARTS = /\.(?:com?|net|org|edu|gov)\.[a-z]{2}$/;
/** Matches the names with which code begins that uses objects of a program, such as "this.app". */
const PROGRAM_OBJECT = /^(?:this|self|System)\./;
/** Matches a digit and the word after it: the beginning of a list that is typed without spaces, as in "1.my father". */
const NUMBERED_WORD = /^\d\.[a-z]+$/i;
const PORT = /:\d{1,5}(?!\d)/y;
const PUBLIC_HOST = /^https?:\/\/[^/?#]+\./i;
const MEDIA_FILE = /\.(?:jpe?g|png|gif|bmp|tiff|mp4|mov|avi|wmv|flv|mpeg)\b/i;

/**
 * Returns the web addresses in a text, in their order and with repetitions. An address such as
 * "example.com" becomes "https://example.com". Leaves out the addresses of pictures and films.
 */
export function findLinks(text: string): string[] {
  const prose = text.replace(QUOTED_REFERENCE, ' ');
  const links: string[] = [];
  START.lastIndex = 0;
  for (let run = START.exec(prose); run; run = START.exec(prose)) {
    const link = run[0].endsWith('/') ? fullAddress(prose, run.index) : bareAddress(prose, run);
    if (!link) continue;
    START.lastIndex = run.index + link.length;
    const address = withScheme(link);
    if (isPage(address)) links.push(address);
  }
  return links;
}

/**
 * Returns the address for a field that asks for one page: the whole text if it is an address, otherwise the first
 * address in it.
 */
export function findWebPageAddress(text: string): string | undefined {
  const address = withScheme(text.trim());
  return isAddress(address) && isPage(address) ? address : findLinks(text)[0];
}

const withScheme = (address: string): string => (/^https?:/i.test(address) ? address : `https://${address}`);

const isPage = (address: string): boolean => PUBLIC_HOST.test(address) && !MEDIA_FILE.test(address);

/**
 * Returns the address that begins with a scheme at `start`. An address that fills its line is complete, even if it
 * contains a Chinese letter after a Latin one. Looks only at the beginning of a line, so that each line is read once.
 */
function fullAddress(prose: string, start: number): string | undefined {
  const isLineStart = start === 0 || prose.charAt(start - 1) === '\n';
  const line = isLineStart ? (/.*/.exec(prose.slice(start))?.[0] ?? '').trimEnd() : '';
  return isAddress(line) ? line : addressAt(prose, start);
}

function bareAddress(prose: string, { 0: run, index }: RegExpExecArray): string {
  const next = prose.charAt(index + run.length);
  if (next === '@' || prose.charAt(index - 1) === '@') return '';
  const isClear = next === '/' || /^www\./i.test(run);
  const host = cutAfterEnding(run, isClear);
  // Code such as "logger.info()" and "df.at[0]" isn't an address.
  const isCode = /[([]/.test(next) || PROGRAM_OBJECT.test(run) || NO_HOST.test(host);
  if ((isCode || NUMBERED_WORD.test(host)) && !isClear) return '';
  PORT.lastIndex = index + host.length;
  const pathStart = PORT.test(prose) ? PORT.lastIndex : index + host.length;
  return host && prose.slice(index, endOfAddress(prose, pathStart));
}

/**
 * Cuts off what follows the last known ending of a host name: returns "a.com" for "a.com.Then" and for "a.com-b".
 * Returns an empty text if the host name has no known ending. Unless the name is clearly an address, a capital after a
 * small letter or a digit and a dot begins a sentence, as in "at home.It was late" and "1.My father".
 */
function cutAfterEnding(run: string, isClear: boolean): string {
  if (ENDING_OF_TWO_PARTS.test(run)) return run;
  let end = run.length;
  for (let dot = run.lastIndexOf('.'); dot > 0; dot = run.lastIndexOf('.', dot - 1)) {
    const [ending = ''] = run.slice(dot + 1, end).split('-', 1);
    const isEnding = isClear || !/[a-z\d]\.[A-Z]/.test(run.slice(dot - 1, dot + 2));
    if (isEnding && COMMON_TOP_LEVEL_DOMAINS.has(ending.toLowerCase())) return run.slice(0, dot + 1 + ending.length);
    // A small letter continues the name, as in "element.style.display".
    if (!isClear && /^[a-z]/.test(ending)) return '';
    end = dot;
  }
  return '';
}

export const uniqueLinks = (links: readonly string[]): string[] => [...new Set(links)];
