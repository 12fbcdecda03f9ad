// Cuts a message into text and code. It runs again and again on an answer that grows,
// so every step takes time in proportion to the text, whatever the text holds.
import { unescapeHtml } from './text';

export type CodeBlockPart = { code: false; text: string } | { code: true; text: string; lang: string };

const FENCE = '```';
const ELEMENT_END = '</code>';
const LANGUAGE_NAMES: Record<string, string> = { 'c++': 'cpp', 'c#': 'csharp' };

export function splitCodeBlocks(text: string): CodeBlockPart[] {
  if (!text.includes(FENCE) && isBareHtml(text)) return [{ code: true, text, lang: 'html' }];

  const parts: CodeBlockPart[] = [];
  let position = 0;
  while (position < text.length) {
    const opening = text.indexOf(FENCE, position);
    if (opening === -1) {
      addProse(parts, text.slice(position));
      break;
    }
    addProse(parts, text.slice(position, opening));

    const afterOpening = opening + FENCE.length;
    const lang = matchAt(/[a-z0-9+#-]*/iy, text, afterOpening);
    const bodyStart = afterOpening + lang.length + matchAt(/\s*/y, text, afterOpening + lang.length).length;
    const closing = text.indexOf(FENCE, bodyStart);
    if (closing === -1) {
      // The answer is still arriving: what follows stays text until the fence is closed.
      addText(parts, text.slice(opening));
      break;
    }
    parts.push(codePart(text.slice(bodyStart, closing), lang));
    position = closing + FENCE.length;
  }
  return parts;
}

/** Adds text from outside the fences, in which code may still stand as a literal code element. */
function addProse(parts: CodeBlockPart[], prose: string): void {
  const elementStart = /<code(?:\s+lang="([^"]*)")?>/g;
  let position = 0;
  for (let start = elementStart.exec(prose); start; start = elementStart.exec(prose)) {
    const end = prose.indexOf(ELEMENT_END, elementStart.lastIndex);
    if (end === -1) break;
    addText(parts, prose.slice(position, start.index));
    parts.push(codePart(prose.slice(elementStart.lastIndex, end), start[1] ?? ''));
    position = end + ELEMENT_END.length;
    elementStart.lastIndex = position;
  }
  addText(parts, prose.slice(position));
}

function addText(parts: CodeBlockPart[], text: string): void {
  if (text === '') return;
  const last = parts.at(-1);
  if (last && !last.code) last.text += text;
  else parts.push({ code: false, text });
}

function codePart(text: string, lang: string): CodeBlockPart {
  return { code: true, text: unescapeHtml(text), lang: LANGUAGE_NAMES[lang] ?? lang };
}

/** An answer that is markup itself, as opposed to prose that only uses tags for its layout. */
function isBareHtml(text: string): boolean {
  return !holdsLayoutTag(text) && holdsTag(text);
}

function holdsLayoutTag(text: string): boolean {
  const start = text.search(/<\/?(?:table|tr|td|th|thead|tbody|div|p|h[1-6]|ul|ol|li|br|span|strong|em|b|i)/i);
  return start !== -1 && text.includes('>', start);
}

function holdsTag(text: string): boolean {
  // One pattern for a whole tag could try the same attributes over and over.
  // Whether a tag can end after a position doesn't depend on how we came there, so each is tried once.
  const tried = new Set<number>();
  for (const name of text.matchAll(/<\/?[a-z][a-z0-9]*/gi)) {
    const open = [name.index + name[0].length];
    for (let position = open.pop(); position !== undefined; position = open.pop()) {
      if (tried.has(position)) continue;
      tried.add(position);
      if (matchAt(/\s*\/?>/y, text, position)) return true;
      for (const attribute of [/\s+[a-z][\w-]*(?:="[^"]*"|='[^']*')?/iy, /\s+[a-z][\w-]*=[^\s>]+/iy]) {
        const length = matchAt(attribute, text, position).length;
        if (length > 0) open.push(position + length);
      }
    }
  }
  return false;
}

function matchAt(stickyPattern: RegExp, text: string, position: number): string {
  stickyPattern.lastIndex = position;
  return stickyPattern.exec(text)?.[0] ?? '';
}
