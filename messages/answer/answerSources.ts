// Finds the sources in an answer of a search model: numbers such as "[1]", and the list of addresses at its end.
import { safeHref } from '~/foundation/format/safeHref';
import { isBlank } from './textLines';
import { addressInAnswerAt, findAddresses, isAddress, LINK_TARGET } from './webAddress';

/**
 * Separates the last lines of a text if they contain only addresses. A text that consists only of addresses stays
 * whole.
 */
export function splitTrailingLinks(text: string): { textWithoutLinks: string; expandableLinks: string[] } {
  const lines = text.trimEnd().split('\n');
  let count = lines.length;
  while (count > 0 && isAddress(lines[count - 1]?.trim() ?? '')) count--;
  const textWithoutLinks = lines.slice(0, count).join('\n').trimEnd();
  if (textWithoutLinks.trim() === '') return { textWithoutLinks: text.trimEnd(), expandableLinks: [] };
  return { textWithoutLinks, expandableLinks: lines.slice(count).map((line) => line.trim()) };
}

/** The pattern matches code first, because a "[1]" in code belongs to the program. */
const CODE_OR_MARKER = new RegExp(
  `\`\`\`[\\s\\S]*?(?:\`\`\`|$)|\`[^\`\\n]*\`| ?\\[(\\d{1,4})\\](${LINK_TARGET.source})?`,
  'gi',
);

/**
 * Returns the sources to which the numbers "[1]", "[2]" in an answer refer. The answer must be complete, because the
 * list of sources is at its end.
 */
export function readSources(text: string): string[] {
  const listed = readListedSources(text);
  const all = readAllAddresses(text);
  const isListed = ([, number, target]: RegExpExecArray) =>
    !number || target || Number(number) <= listed.length || Number(number) > all.length;
  return listed.length > 0 && [...text.matchAll(CODE_OR_MARKER)].every(isListed) ? listed : all;
}

/** What can stand before a source's address in its line: a short label, a number, or neither. */
const BEFORE_SOURCE = /^[^\p{L}]*(?:\p{L}[^:：]{0,30}[:：][^\p{L}\p{N}]*)?$/u;

/** Returns the sources from the last lines of an answer, if these lines contain nothing else. */
function readListedSources(text: string): string[] {
  const sources: string[] = [];
  let run = 0;
  for (let end = text.trimEnd().length; end > 0; ) {
    const start = text.lastIndexOf('\n', end - 1) + 1;
    const line = text.slice(start, end);
    end = start - 1;
    if (isBlank(line)) {
      // The lines are read from last to first. If at least two sources stand together below this blank line, the list
      // begins there. Otherwise, the list may have a blank line after each source.
      if (run > 1) break;
      run = 0;
      continue;
    }
    const [found, other] = findAddresses(line, addressInAnswerAt);
    const isSource = found && !other && BEFORE_SOURCE.test(line.slice(0, found.start));
    if (!isSource || /[\p{L}\p{N}]/u.test(line.slice(found.end))) break;
    sources.push(found.address);
    run++;
  }
  return sources.reverse();
}

/** Returns the first address of each line, and after those the addresses of all markdown links. */
function readAllAddresses(text: string): string[] {
  const lineAddresses: string[] = [];
  const linkAddresses: string[] = [];
  for (const line of text.split('\n')) {
    const found = findAddresses(line, addressInAnswerAt);
    if (found[0]) lineAddresses.push(found[0].address);
    for (const { address, start } of found) if (isLinked(line, start)) linkAddresses.push(address);
  }
  return [...lineAddresses, ...linkAddresses];
}

/** Returns whether the address belongs to a markdown link. Its label must not be empty or contain a "]". */
function isLinked(line: string, start: number): boolean {
  if (!line.startsWith('](', start - 2)) return false;
  const label = line.slice(line.lastIndexOf(']', start - 3) + 1, start - 2);
  return label.includes('[') && !label.endsWith('[');
}

/** Removes numbers such as "[1]" from an answer, but only those that are shown as links to sources. */
export const removeSourceNumbers = (text: string, sources: string[]): string =>
  text.replace(CODE_OR_MARKER, (match, number?: string, target?: string) =>
    number && (target || safeHref(sources[Number(number) - 1])) ? '' : match,
  );
