// A page that shows an answer with react-markdown in the usual way: it renders the whole text again for each new piece.
import 'katex/dist/katex.min.css';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import Markdown from 'react-markdown';
import rehypeKatex from 'rehype-katex';
import remarkGfm from 'remark-gfm';
import remarkMath from 'remark-math';

declare global {
  interface Window {
    showAnswer: (text: string) => Promise<void>;
  }
}

const root = createRoot(document.body.appendChild(document.createElement('main')));
const nextFrame = () => new Promise((resolve) => requestAnimationFrame(resolve));

window.showAnswer = async (text) => {
  flushSync(() =>
    root.render(
      <Markdown remarkPlugins={[remarkGfm, remarkMath]} rehypePlugins={[rehypeKatex]}>
        {text}
      </Markdown>,
    ),
  );
  // Waits for two frames, because the browser lays out and paints only at the end of the first one.
  await nextFrame();
  await nextFrame();
};
