// Finds the browser that the tests drive, or installs one.
import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { chromium } from '@playwright/test';

/** Chromium without windows. Any other draws a whole one for each test, which takes half of the processor's time. */
const QUICKEST = 'chromium-headless-shell';
const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'microsoft-edge'];
const ELSEWHERE = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
];

const onPath = (names: string[]) =>
  (process.env.PATH ?? '').split(delimiter).flatMap((folder) => names.map((name) => join(folder, name)));

/** BROWSER_PATH, the quickest one, Playwright's own, or another that the machine has. */
export function findBrowser(): string | undefined {
  const { BROWSER_PATH } = process.env;
  const places = [BROWSER_PATH, ...onPath([QUICKEST]), chromium.executablePath(), ...onPath(NAMES), ...ELSEWHERE];
  return places.find((place) => place && existsSync(place));
}

const run = (command: string, args: string[]) => spawnSync(command, args, { stdio: 'inherit' }).status === 0;

export function installBrowser(): string | undefined {
  const isRoot = process.getuid?.() === 0;
  if (isRoot && existsSync('/usr/bin/apt-get')) {
    console.log('No browser found: installing Chromium with apt-get.');
    run('apt-get', ['update', '-q']);
    // Not every system has the first.
    [QUICKEST, 'chromium'].some((name) => run('apt-get', ['install', '-y', '-q', name]));
  }
  if (!findBrowser()) {
    console.log("No browser found: asking for Playwright's own.");
    run('npx', ['playwright', 'install', 'chromium']);
  }
  return findBrowser();
}
