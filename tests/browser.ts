// Finds the browser that the tests drive, or installs one.
import { spawnSync } from 'node:child_process';
import { existsSync, statSync } from 'node:fs';
import { delimiter, isAbsolute, join } from 'node:path';
import { chromium } from '@playwright/test';

/** Chromium without windows. Any other draws a whole one for each test, which takes half of the processor's time. */
const QUICKEST = 'chromium-headless-shell';
const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'microsoft-edge'];
const ELSEWHERE = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
];

/** The first of these programs that the machine has, by its name or its place. */
export function findProgram(...programs: (string | undefined)[]): string | undefined {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const places = programs.flatMap((program = '') =>
    isAbsolute(program) ? program : folders.map((folder) => join(folder, program)),
  );
  return places.find((place) => existsSync(place) && !statSync(place).isDirectory());
}

/** BROWSER_PATH, the quickest one, Playwright's own, or another that the machine has. */
export const findBrowser = () =>
  findProgram(process.env.BROWSER_PATH, QUICKEST, chromium.executablePath(), ...NAMES, ...ELSEWHERE);

/** Where that is ours to do. Says nothing of a hundred packages: what follows is to be read. */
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
  // Not every system has the first.
  if (!installPackages(QUICKEST)) installPackages('chromium');
  if (!findBrowser()) {
    console.log("No browser found: asking for Playwright's own.");
    spawnSync('npx', ['playwright', 'install', 'chromium'], { stdio: 'inherit' });
  }
  return findBrowser();
}
