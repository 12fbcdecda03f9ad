// Runs `npm run engines`: tests everyday tasks in Firefox and WebKit, Safari's engine, in a wide and a narrow window.
import { mkdirSync } from 'node:fs';
import { resolve } from 'node:path';
import { findProgram, installPackages } from '../browser';
import { startService } from '../fixtures';
import { testEverydayTasks } from './everydayTasks';
import { openFirefox } from './firefox';
import { EnginePage, type Session } from './session';
import { openWebKit } from './webkit';

const ENGINES = [
  {
    name: 'Firefox',
    find: () => findProgram('firefox-esr', 'firefox', '/Applications/Firefox.app/Contents/MacOS/firefox'),
    packages: ['firefox-esr'],
    open: openFirefox,
  },
  {
    name: 'WebKit',
    find: () => findProgram('Xvfb') && findProgram('WebKitWebDriver'),
    packages: ['webkit2gtk-driver', 'xvfb'],
    open: openWebKit,
  },
];
/** In pixels. Neither Firefox nor WebKit allows a window that is narrower than `narrow`. */
const WIDTHS = { wide: 1440, narrow: 450 };
const PHOTO = resolve('public/android-chrome-192x192.png');
const PICTURES = resolve('test-results');

const { service, stop } = await startService();

/** Tests the everyday tasks in one browser window, and returns whether all of them worked. */
async function testInBrowser(name: string, width: number, open: () => Promise<Session>): Promise<boolean> {
  const start = Date.now();
  const session = await open();
  const page = new EnginePage(session);
  try {
    await page.resize(width, 900);
    await testEverydayTasks(page, service, PHOTO);
    console.log(`  ✓  ${name} (${((Date.now() - start) / 1000).toFixed(1)}s)`);
    return true;
  } catch (failure) {
    console.log(`  ✘  ${name}: ${failure instanceof Error ? failure.message : failure}`);
    mkdirSync(PICTURES, { recursive: true });
    await page.picture(`${PICTURES}/${name}.png`);
    console.log(`     ${PICTURES}/${name}.png shows where it ended.`);
    return false;
  } finally {
    await session.end();
  }
}

const results: boolean[] = [];
try {
  for (const { name, find, packages, open } of ENGINES) {
    const program = find() ?? (installPackages(...packages) ? find() : undefined);
    if (!program) console.log(`  -  ${name} is skipped: it isn't here. Debian has it as ${packages.join(' and ')}.`);
    for (const [size, width] of program ? Object.entries(WIDTHS) : []) {
      results.push(await testInBrowser(`${name}, ${size}`, width, () => open(String(program))));
    }
  }
} finally {
  await stop();
}

const passed = results.filter(Boolean).length;
console.log(`\n${passed} passed, ${results.length - passed} failed`);
process.exitCode = passed === results.length ? 0 : 1;
