// Turns copied HTML into plain text, in the same way in every browser: lists with their numbers, tables with tabs.

const BLOCKS = new Set(
  'P H1 H2 H3 H4 H5 H6 UL OL LI TABLE THEAD TBODY TR TD TH BLOCKQUOTE PRE HR DIV HEADER OUTPUT ARTICLE'.split(' '),
);
/** No blank lines separate the parts of these elements. */
const WITHOUT_BLANK_LINES = new Set('UL OL LI TABLE THEAD TBODY TD TH HEADER'.split(' '));

/** Returns the plain text of a node and of everything in it. */
export function plainTextOf(node: Node): string {
  if (!(node instanceof Element)) return node.textContent ?? '';
  switch (node.tagName) {
    case 'BR':
      return '\n';
    case 'PRE':
      return node.textContent ?? '';
    case 'TR':
      return [...node.children].map(plainTextOf).join('\t');
    case 'LI':
      return listed(node);
    default:
      return textWithin(node);
  }
}

function listed(item: Element): string {
  const number = item.getAttribute('value');
  const mark = number === null ? '- ' : `${number}. `;
  return mark + textWithin(item).replace(/\n(?=[^\n])/g, `\n${' '.repeat(mark.length)}`);
}

function textWithin(element: Element): string {
  const parts = [''];
  for (const child of element.childNodes) {
    const text = plainTextOf(child);
    if (BLOCKS.has(child.nodeName)) parts.push(text, '');
    else parts.push((parts.pop() ?? '') + text);
  }
  if (parts.length === 1) return parts[0] ?? '';
  return parts.filter((part) => part.trim() !== '').join(WITHOUT_BLANK_LINES.has(element.tagName) ? '\n' : '\n\n');
}
