// Parses the few tags that interface texts can contain. Values are inserted only after the tags were parsed, so tags in
// a value stay plain text.
import { safeHref } from '~/foundation/format/safeHref';
import { fillPlaceholders, type TextValues } from '~/foundation/shell/language';

type MarkupTag = 'b' | 'strong' | 's' | 'a' | 'br';

/** A piece of plain text, or a tag with its content. */
export type MarkupNode =
  | string
  | { tag: MarkupTag; href?: string; opensNewTab?: boolean; style: Record<string, string>; children: MarkupNode[] };

type MarkupElement = Exclude<MarkupNode, string>;

const TAG = /<(\/?)(b|strong|s|a|br)\b([^>]*)>/g;
const STYLES = new Set(['color', 'background-color', 'font-weight', 'padding', 'text-decoration']);

const attribute = (attributes: string, name: string): string =>
  new RegExp(`\\b${name}='([^']*)'`).exec(attributes)?.[1] ?? '';

function readStyle(text: string, values: TextValues): Record<string, string> {
  const rules = text.split(';').map((rule) => rule.split(':').map((part) => part.trim()));
  const known = rules.filter(([name = '']) => STYLES.has(name));
  const inScript = (name = '') => name.replace(/-(\w)/g, (_, letter: string) => letter.toUpperCase());
  return Object.fromEntries(known.map(([name, value = '']) => [inScript(name), fillPlaceholders(value, values)]));
}

function readElement(tag: MarkupTag, attributes: string, values: TextValues): MarkupElement {
  const element: MarkupElement = { tag, style: readStyle(attribute(attributes, 'style'), values), children: [] };
  if (tag !== 'a') return element;
  const address = fillPlaceholders(attribute(attributes, 'href'), values);
  element.href = address.startsWith('mailto:') ? `mailto:${encodeURI(address.slice(7))}` : safeHref(address);
  element.opensNewTab = attribute(attributes, 'target') === '_blank';
  return element;
}

/** Parses an interface text with tags, and replaces its placeholders with `values`. */
export function parseMarkup(text: string, values: TextValues = {}): MarkupNode[] {
  const root: MarkupNode[] = [];
  const open: MarkupElement[] = [];
  const add = (node: MarkupNode) => (open.at(-1)?.children ?? root).push(node);
  let read = 0;

  for (const { 0: whole, 1: slash, 2: tag, 3: attributes = '', index } of text.matchAll(TAG)) {
    if (index > read) add(fillPlaceholders(text.slice(read, index), values));
    read = index + whole.length;
    if (slash) {
      if (open.at(-1)?.tag === tag) open.pop();
      continue;
    }
    const element = readElement(tag as MarkupTag, attributes, values);
    add(element);
    if (tag !== 'br') open.push(element);
  }
  if (read < text.length) add(fillPlaceholders(text.slice(read), values));
  return root;
}
