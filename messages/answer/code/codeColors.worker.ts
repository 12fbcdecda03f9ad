// Highlights code beside the page: however long or strange it is, nothing on the screen waits for it.
import highlighter from 'highlight.js/lib/common';
import { cutMarkup } from './codeChunks';
import type { ColorAnswer, ColorRequest } from './codeColors';

addEventListener('message', ({ data: { id, code, lang } }: MessageEvent<ColorRequest>) => {
  const answer: ColorAnswer = { id };
  if (highlighter.getLanguage(lang)) {
    answer.chunks = cutMarkup(highlighter.highlight(code, { language: lang, ignoreIllegals: true }).value);
  }
  postMessage(answer);
});
