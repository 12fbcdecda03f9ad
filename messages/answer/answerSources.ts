// The addresses in an answer of a search model: numbered sources, and the list at its end.
import { lineAt } from './textLines';

const ADDRESS = /https?:\/\/[^\s<>"]+/i;

/** Takes the lines off a text's end that are nothing but an address. A text of addresses alone stays whole. */
export function splitTrailingLinks(text: string): { textWithoutLinks: string; expandableLinks: string[] } {
  const lines = text.trimEnd().split('\n');
  let count = lines.length;
  while (count > 0 && /^https?:\/\/\S+$/i.test(lines[count - 1]?.trim() ?? '')) count--;
  const textWithoutLinks = lines.slice(0, count).join('\n').trimEnd();
  if (textWithoutLinks.trim() === '') return { textWithoutLinks: text.trimEnd(), expandableLinks: [] };
  return { textWithoutLinks, expandableLinks: lines.slice(count).map((line) => line.trim()) };
}

/** An address as people write it in a sentence, without the marks that follow it. */
export function trimAddress(written: string): string {
  const hasBracket = written.includes('(');
  let end = written.length;
  while (end > 0) {
    const last = written.charAt(end - 1);
    const isUnpaired = last === ')' && !hasBracket;
    if (!isUnpaired && !'.,;:!?\'"*_`]}|'.includes(last)) break;
    end--;
  }
  return written.slice(0, end);
}

/**
 * Reads the sources that "[1]", "[2]" in an answer stand for: one for each line that holds an address, then one for
 * each link. Every line is read once while the answer grows, and the list stays the same until there is a new one.
 */
export function createSourceReader(): (text: string, isGrowing: boolean) => string[] {
  let read = '';
  let lineAddresses: string[] = [];
  let linkAddresses: string[] = [];
  let sources: string[] = [];

  return (text, isGrowing) => {
    if (!text.startsWith(read)) {
      read = '';
      lineAddresses = [];
      linkAddresses = [];
      sources = [];
    }
    const end = isGrowing ? text.lastIndexOf('\n') + 1 : text.length;
    for (let position = read.length; position < end; ) {
      const line = lineAt(text, position);
      const address = ADDRESS.exec(line.text)?.[0];
      if (address) {
        lineAddresses.push(trimAddress(address));
        linkAddresses.push(...readLinkAddresses(line.text));
        sources = [...lineAddresses, ...linkAddresses];
      }
      position = line.end;
    }
    if (end > read.length) read = text.slice(0, end);
    return sources;
  };
}

function readLinkAddresses(line: string): string[] {
  const addresses: string[] = [];
  for (const match of line.matchAll(/\]\((https?:\/\/[^)\s]+)/gi)) {
    const label = line.slice(line.lastIndexOf(']', match.index - 1) + 1, match.index);
    if (label.indexOf('[') !== -1 && !label.endsWith('[') && match[1]) addresses.push(match[1]);
  }
  return addresses;
}
