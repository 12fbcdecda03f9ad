// The text of an answer for screen readers, without the characters that only say how the text looks.
import { parseBlocks, parseListItems, removeQuotePrefixes } from './markdownBlocks';
import { type InlinePiece, parseInline } from './markdownInline';
import { parseMarkdownTable } from './markdownTable';

/** Returns an answer as a screen reader should read it. */
export function spokenText(text: string, depth = 0): string {
  // List items and quotes go through `spokenText` again, one `depth` further in, and `parseBlocks`
  // is told that depth.
  const parts = parseBlocks(text, { depth }).map((block) => {
    switch (block.kind) {
      case 'code':
      case 'divider':
        return block.text.trim();
      case 'list':
        return parseListItems(block.text)
          .map((item) => `${item.number === null ? '' : `${item.number}. `}${spokenText(item.text, depth + 1)}`)
          .join('\n');
      case 'quote':
        // The prefixes go first, so that the quoted text can be parsed into blocks of its own.
        return spokenText(removeQuotePrefixes(block.text), depth + 1);
      case 'table': {
        const { header, body } = parseMarkdownTable(block.text);
        // A header with a and b above a row with 1 and 2 is read as "a, b" and, on the next line,
        // "1, 2". The alignment is left out.
        return [header, ...body].map((cells) => cells.map(wordsOf).join(', ')).join('\n');
      }
      default:
        return wordsOf(block.text);
    }
  });
  // Blocks that give no text would otherwise leave blank lines.
  return parts.filter(Boolean).join('\n');
}

const wordsOf = (text: string): string => parseInline(text).map(wordOf).join('');

function wordOf(piece: InlinePiece): string {
  if (typeof piece === 'string') return piece;
  switch (piece.kind) {
    case 'mark':
      return piece.children.map(wordOf).join('');
    case 'code':
      return piece.text;
    case 'formula':
      return piece.source;
    case 'link':
      return piece.label;
    case 'source':
      return `[${piece.number}]`;
    case 'break':
      return '\n';
  }
}
