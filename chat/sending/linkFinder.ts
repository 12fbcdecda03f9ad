// Finds the web addresses that people type, with or without a scheme. Runs on every text that is sent, so each step
// takes time in proportion to the text.
import { addressAt, COMMON_TOP_LEVEL_DOMAINS, endOfAddress, isAddress } from '~/messages/answer/webAddress';

// An address in an attribute belongs to markup that the user shows, not to what he wants read.
const QUOTED_REFERENCE = /href=(?:"[^"]*"|'[^']*'|`[^`]*`)/gi;
// Without a scheme always a whole run of labels, and never begins within one: whether it ends like an address is told afterwards.
const START = /(?<![\w-])(?:https?:\/\/|(?:[\w-]+\.)+[\w-]+)/gi;
/** As in "co.id". The country needn't be known then. */
const ENDING_OF_TWO_PARTS = /\.(?:com?|net|org|edu|gov)\.[a-z]{2}$/;
const PORT = /:\d{1,5}(?!\d)/y;
const PUBLIC_HOST = /^https?:\/\/[^/?#]+\./i;
const MEDIA_FILE = /\.(?:jpe?g|png|gif|bmp|tiff|mp4|mov|avi|wmv|flv|mpeg)\b/i;

/** In the order of the text, repeats included. */
export function findLinks(text: string): string[] {
  const prose = text.replace(QUOTED_REFERENCE, ' ');
  const links: string[] = [];
  START.lastIndex = 0;
  for (let run = START.exec(prose); run; run = START.exec(prose)) {
    const link = run[0].endsWith('/') ? addressAt(prose, run.index) : bareAddress(prose, run);
    if (!link) continue;
    START.lastIndex = run.index + link.length;
    const address = withScheme(link);
    if (isPage(address)) links.push(address);
  }
  return links;
}

/** For a field that asks for one page: its address as it was typed, or the first among other words. */
export function findWebPageAddress(text: string): string | undefined {
  const address = withScheme(text.trim());
  return isAddress(address) && isPage(address) ? address : findLinks(text)[0];
}

const withScheme = (address: string): string => (/^https?:/i.test(address) ? address : `https://${address}`);

const isPage = (address: string): boolean => PUBLIC_HOST.test(address) && !MEDIA_FILE.test(address);

function bareAddress(prose: string, { 0: run, index }: RegExpExecArray): string {
  const isInEmail = [index - 1, index + run.length].some((place) => prose.charAt(place) === '@');
  const host = isInEmail ? '' : cutAfterEnding(run);
  PORT.lastIndex = index + host.length;
  const pathStart = PORT.test(prose) ? PORT.lastIndex : index + host.length;
  return host && prose.slice(index, endOfAddress(prose, pathStart));
}

/** The run up to its last known ending; empty without one. */
function cutAfterEnding(run: string): string {
  if (ENDING_OF_TWO_PARTS.test(run)) return run;
  let end = run.length;
  for (let dot = run.lastIndexOf('.'); dot > 0; dot = run.lastIndexOf('.', dot - 1)) {
    const [ending = ''] = run.slice(dot + 1, end).split('-', 1);
    if (COMMON_TOP_LEVEL_DOMAINS.has(ending.toLowerCase())) return run.slice(0, dot + 1 + ending.length);
    end = dot;
  }
  return '';
}

export const uniqueLinks = (links: readonly string[]): string[] => [...new Set(links)];
