// The addresses in an answer of a search model: numbered sources, and the list at its end.
import { safeHref } from '~/foundation/format/safeHref';
import { isBlank } from './textLines';
import { findAddresses, isAddress, LINK_TARGET } from './webAddress';

/** Takes the lines off a text's end that are nothing but an address. A text of addresses alone stays whole. */
export function splitTrailingLinks(text: string): { textWithoutLinks: string; expandableLinks: string[] } {
  const lines = text.trimEnd().split('\n');
  let count = lines.length;
  while (count > 0 && isAddress(lines[count - 1]?.trim() ?? '')) count--;
  const textWithoutLinks = lines.slice(0, count).join('\n').trimEnd();
  if (textWithoutLinks.trim() === '') return { textWithoutLinks: text.trimEnd(), expandableLinks: [] };
  return { textWithoutLinks, expandableLinks: lines.slice(count).map((line) => line.trim()) };
}

/** Code comes first: there "[1]" belongs to the program. */
const CODE_OR_MARKER = new RegExp(
  `\`\`\`[\\s\\S]*?(?:\`\`\`|$)|\`[^\`\\n]*\`| ?\\[(\\d{1,4})\\](${LINK_TARGET.source})?`,
  'gi',
);

/** The sources that "[1]", "[2]" in a complete answer stand for. */
export function readSources(text: string): string[] {
  const listed = readListedSources(text);
  const all = readAllAddresses(text);
  const isListed = ([, number, target]: RegExpExecArray) =>
    !number || target || Number(number) <= listed.length || Number(number) > all.length;
  return listed.length > 0 && [...text.matchAll(CODE_OR_MARKER)].every(isListed) ? listed : all;
}

/** A short label, a number, or neither. */
const BEFORE_SOURCE = /^[^\p{L}]*(?:\p{L}[^:：]{0,30}[:：][^\p{L}\p{N}]*)?$/u;

/** Those in the lines at the answer's end that hold nothing else. */
function readListedSources(text: string): string[] {
  const sources: string[] = [];
  let run = 0;
  for (let end = text.trimEnd().length; end > 0; ) {
    const start = text.lastIndexOf('\n', end - 1) + 1;
    const line = text.slice(start, end);
    end = start - 1;
    if (isBlank(line)) {
      // Some lists have blank lines throughout; above any other the answer's text ends.
      if (run > 1) break;
      run = 0;
      continue;
    }
    const [found, other] = findAddresses(line);
    const isSource = found && !other && BEFORE_SOURCE.test(line.slice(0, found.start));
    if (!isSource || /[\p{L}\p{N}]/u.test(line.slice(found.end))) break;
    sources.push(found.address);
    run++;
  }
  return sources.reverse();
}

/** One for each line that holds an address, then one for each link. */
function readAllAddresses(text: string): string[] {
  const lineAddresses: string[] = [];
  const linkAddresses: string[] = [];
  for (const line of text.split('\n')) {
    const found = findAddresses(line);
    if (found[0]) lineAddresses.push(found[0].address);
    for (const { address, start } of found) if (isLinked(line, start)) linkAddresses.push(address);
  }
  return [...lineAddresses, ...linkAddresses];
}

/** Whether a label without brackets of its own stands before the address. */
function isLinked(line: string, start: number): boolean {
  if (!line.startsWith('](', start - 2)) return false;
  const label = line.slice(line.lastIndexOf(']', start - 3) + 1, start - 2);
  return label.includes('[') && !label.endsWith('[');
}

/** Without the numbers that are shown as links to one of the sources. */
export const removeSourceNumbers = (text: string, sources: string[]): string =>
  text.replace(CODE_OR_MARKER, (match, number?: string, target?: string) =>
    number && (target || safeHref(sources[Number(number) - 1])) ? '' : match,
  );
