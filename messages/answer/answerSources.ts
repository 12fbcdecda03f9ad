// The addresses in an answer of a search model: numbered sources, and the list at its end.
import { lineAt } from './textLines';
import { findAddresses, isAddress } from './webAddress';

/** Takes the lines off a text's end that are nothing but an address. A text of addresses alone stays whole. */
export function splitTrailingLinks(text: string): { textWithoutLinks: string; expandableLinks: string[] } {
  const lines = text.trimEnd().split('\n');
  let count = lines.length;
  while (count > 0 && isAddress(lines[count - 1]?.trim() ?? '')) count--;
  const textWithoutLinks = lines.slice(0, count).join('\n').trimEnd();
  if (textWithoutLinks.trim() === '') return { textWithoutLinks: text.trimEnd(), expandableLinks: [] };
  return { textWithoutLinks, expandableLinks: lines.slice(count).map((line) => line.trim()) };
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
    const known = lineAddresses.length;
    const end = isGrowing ? text.lastIndexOf('\n') + 1 : text.length;
    for (let position = read.length; position < end; ) {
      const line = lineAt(text, position);
      const found = findAddresses(line.text);
      if (found[0]) {
        lineAddresses.push(found[0].address);
        for (const { address, start } of found) if (isLinked(line.text, start)) linkAddresses.push(address);
      }
      position = line.end;
    }
    if (lineAddresses.length > known) sources = [...lineAddresses, ...linkAddresses];
    if (end > read.length) read = text.slice(0, end);
    return sources;
  };
}

/** Whether a label without brackets of its own stands before the address. */
function isLinked(line: string, start: number): boolean {
  if (!line.startsWith('](', start - 2)) return false;
  const label = line.slice(line.lastIndexOf(']', start - 3) + 1, start - 2);
  return label.includes('[') && !label.endsWith('[');
}
