// Builds and opens a page that shows answers with react-markdown, so that the client's own renderer can be compared.
import { fileURLToPath } from 'node:url';
import type { Browser } from '@playwright/test';
import { build } from 'vite';
import { openPlainPage } from './chatPage';
import { createStopwatch } from './processorTime';

/**
 * Vite keeps the result in memory because `write` is false, so no files are left on disk. The
 * `iife` format lets a plain script tag run the code. A library build leaves
 * `process.env.NODE_ENV` in place, and a browser has no `process`, so `define` fills it in.
 */
async function bundleRivalPage(): Promise<{ script: string; styles: string }> {
  const built = await build({
    configFile: false,
    logLevel: 'warn',
    define: { 'process.env.NODE_ENV': '"production"' },
    build: {
      write: false,
      lib: { entry: fileURLToPath(new URL('./rivalPage.tsx', import.meta.url)), formats: ['iife'], name: 'rival' },
    },
  });
  // Vite returns one result or an array of them, and `flat` makes both a single list. A watcher
  // has no `output` and adds nothing.
  const files = [built].flat().flatMap((result) => ('output' in result ? result.output : []));
  const script = files.find((file) => file.type === 'chunk');
  const styles = files.find((file) => file.type === 'asset' && file.fileName.endsWith('.css'));
  if (script?.type !== 'chunk' || styles?.type !== 'asset') throw new Error('The page for comparison was not built.');
  return { script: script.code, styles: String(styles.source) };
}

export interface Rival {
  /** Draws the text with react-markdown, and returns how much main-thread time that took. */
  drawMs: (text: string) => Promise<number>;
  close: () => Promise<void>;
}

export async function openRival(browser: Browser): Promise<Rival> {
  const { script, styles } = await bundleRivalPage();
  const page = await openPlainPage(browser, '');
  await page.addStyleTag({ content: styles });
  await page.addScriptTag({ content: script });
  // The stopwatch's action takes no arguments, so `drawMs` passes the text through this variable.
  // Calls must therefore not overlap.
  let state = '';
  const time = await createStopwatch({ page, act: () => page.evaluate((text) => window.showAnswer(text), state) });
  return {
    drawMs: async (text) => {
      state = text;
      // The stopwatch counts in seconds.
      return (await time()) * 1000;
    },
    close: () => page.context().close(),
  };
}
