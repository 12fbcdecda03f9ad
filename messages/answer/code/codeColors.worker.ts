// Highlights code beside the page: however long or strange it is, nothing on the screen waits for it.
import highlighter from 'highlight.js/lib/common';
import { splitMarkupIntoChunks } from './codeChunks';
import type { ColorRequest, ColorResponse } from './codeColors';

addEventListener('message', ({ data: { id, code, lang } }: MessageEvent<ColorRequest>) => {
  const answer: ColorResponse = { id };
  if (highlighter.getLanguage(lang)) {
    answer.chunks = splitMarkupIntoChunks(highlighter.highlight(code, { language: lang, ignoreIllegals: true }).value);
  }
  postMessage(answer);
});
