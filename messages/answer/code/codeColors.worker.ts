// Highlights code in a worker, so that the page never has to wait for long or unusual code.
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
