// Finds the browser that the tests drive, or installs one.
import { spawnSync } from 'node:child_process';
import { existsSync, statSync } from 'node:fs';
import { delimiter, isAbsolute, join } from 'node:path';
import { chromium } from '@playwright/test';

/** Chromium without windows. Other browsers draw a window for each test, which takes half of the processor's time. */
const QUICKEST = 'chromium-headless-shell';
const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'microsoft-edge'];
const ELSEWHERE = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
];

/** Returns the path of the first program that is installed. Programs are given by name or by path. */
export function findProgram(...programs: (string | undefined)[]): string | undefined {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const places = programs.flatMap((program = '') =>
    isAbsolute(program) ? program : folders.map((folder) => join(folder, program)),
  );
  return places.find((place) => existsSync(place) && !statSync(place).isDirectory());
}

/**
 * Returns the path of a browser for the tests. Looks for these browsers, in this order: the one in BROWSER_PATH,
 * `QUICKEST`, Playwright's own, any other.
 */
export const findBrowser = () =>
  findProgram(process.env.BROWSER_PATH, QUICKEST, chromium.executablePath(), ...NAMES, ...ELSEWHERE);

/**
 * Installs packages, if this process is root and the system has apt-get. Returns whether that succeeded. Hides the
 * output about a hundred packages, so that developers see the messages that follow.
 */
export function installPackages(...names: string[]): boolean {
  if (process.getuid?.() !== 0 || !existsSync('/usr/bin/apt-get')) return false;
  console.log(`Installing ${names.join(' and ')} with apt-get.`);
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  const commands = [['update'], ['install', '-y', ...names]];
  return commands.every(
    (args) => spawnSync('apt-get', args, { env, stdio: ['ignore', 'ignore', 'inherit'] }).status === 0,
  );
}

export function installBrowser(): string | undefined {
  // Not every system offers the quickest browser as a package.
  if (!installPackages(QUICKEST)) installPackages('chromium');
  if (!findBrowser()) {
    console.log("No browser found: asking for Playwright's own.");
    spawnSync('npx', ['playwright', 'install', 'chromium'], { stdio: 'inherit' });
  }
  return findBrowser();
}
