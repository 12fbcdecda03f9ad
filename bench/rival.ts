import { fileURLToPath } from 'node:url';
import type { Browser } from '@playwright/test';
import { build } from 'vite';
import { busyMs, recordMainThread } from './mainThread';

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
  const files = [built].flat().flatMap((result) => ('output' in result ? result.output : []));
  const script = files.find((file) => file.type === 'chunk');
  const styles = files.find((file) => file.type === 'asset' && file.fileName.endsWith('.css'));
  if (script?.type !== 'chunk' || styles?.type !== 'asset') throw new Error('The page for comparison was not built.');
  return { script: script.code, styles: String(styles.source) };
}

/** Main-thread time that react-markdown takes to show these states of a growing answer, one after another. */
export async function measureRival(browser: Browser, texts: string[]): Promise<number> {
  const { script, styles } = await bundleRivalPage();
  const page = await browser.newPage();
  await page.setContent('<!doctype html><html><body></body></html>');
  await page.addStyleTag({ content: styles });
  await page.addScriptTag({ content: script });
  const { tasks } = await recordMainThread(page, async () => {
    for (const text of texts) await page.evaluate((state) => window.showAnswer(state), text);
  });
  await page.close();
  return busyMs(tasks);
}
