// Runs `npm run bench`: measures the built client in a real browser, prints each figure with its limit, and fails if a
// figure exceeds its limit. `npm run bench -- stream` runs only the measurement `stream`. The environment variable RUNS
// sets how often some measurements are repeated. The limit applies to the median of the runs.
import { type Browser, chromium } from '@playwright/test';
import { type Service, startService } from '~/tests/fixtures';
import { findBrowser, installBrowser } from '../tests/browser';
import { openSignedInPage } from './chatPage';
import { measureFirstVisit } from './firstVisit';
import { writeLongAnswer } from './longAnswer';
import { measureStream } from './longStream';
import { median } from './processorTime';
import { measureScripts, SCRIPT_LIMITS_KB } from './scriptSize';
import { measureChatList, measureGallery, measureIdleRestyling, measureMessages } from './scrolling';
import { measureSixStreams } from './sixStreams';
import { measureTyping } from './typing';

/**
 * If RUNS is 0 or not a number, `repeat` returns an empty list. The median is then NaN, and the
 * figure counts as broken.
 */
const RUNS = Number(process.env.RUNS ?? 3);
const ANSWER_LENGTH = 200_000;
const PANE_ANSWER_LENGTH = 20_000;

interface Figure {
  what: string;
  runs: number[];
  limit: number;
  unit: string;
}

/**
 * Runs the measurements one after another, because simultaneous runs would compete for the
 * processor and distort each other.
 */
async function repeat<Result>(measure: () => Promise<Result>): Promise<Result[]> {
  const results: Result[] = [];
  for (let run = 0; run < RUNS; run += 1) results.push(await measure());
  return results;
}

/**
 * The sign-in page gets a page from `browser.newPage`, which has a browser context of its own, so
 * it shares no cookies or cache with the signed-in page. Each size is taken once, so the median is
 * that one value.
 */
async function measureScriptSizes(browser: Browser, service: Service): Promise<Figure[]> {
  const visitor = await browser.newPage();
  const signIn = await measureScripts(visitor, `${service.address}/auth/sign-in`);
  const { page } = await openSignedInPage(browser, service);
  const chat = await measureScripts(page, `${service.address}/chat`);
  await Promise.all([visitor.close(), page.context().close()]);
  return [
    { what: 'Script of the sign-in page, compressed', runs: [signIn], limit: SCRIPT_LIMITS_KB.signIn, unit: 'KB' },
    { what: 'Script of the chat page before a first answer', runs: [chat], limit: SCRIPT_LIMITS_KB.chat, unit: 'KB' },
  ];
}

async function measureSlowLine(browser: Browser, service: Service): Promise<Figure[]> {
  const runs = await repeat(() => measureFirstVisit(browser, service));
  return [{ what: 'First visit on a slow line, against its bytes alone', runs, limit: 1.8, unit: '×' }];
}

/**
 * These measurements return one ratio per turn of `compareProcessorTime`, so they don't go through
 * `repeat`, and RUNS has no effect on them. They run in sequence, so that one list's scrolling
 * doesn't slow down another's.
 */
async function measureScrolling(browser: Browser, service: Service): Promise<Figure[]> {
  const chats = await measureChatList(browser, service);
  const messages = await measureMessages(browser, service);
  const pictures = await measureGallery(browser, service);
  return [
    { what: 'Scrolling 2,000 chats, against plain rows', runs: chats, limit: 8, unit: '×' },
    { what: 'Scrolling 1,000 messages, against plain rows', runs: messages, limit: 8, unit: '×' },
    { what: 'Scrolling 2,000 pictures, against plain rows', runs: pictures, limit: 6.5, unit: '×' },
  ];
}

async function measureLetters(browser: Browser, service: Service): Promise<Figure[]> {
  const runs = await measureTyping(browser, service);
  return [{ what: 'Typing below a long chat, against a plain field', runs, limit: 4.5, unit: '×' }];
}

/**
 * Wraps the single count per second in an array, because `Figure` expects a list of runs.
 */
async function measureIdleChat(browser: Browser, service: Service): Promise<Figure[]> {
  const runs = [await measureIdleRestyling(browser, service)];
  return [{ what: 'A chat that nobody touches: styled anew', runs, limit: 20, unit: '/s' }];
}

/**
 * Each run yields three ratios at once, so the long answer is streamed only once per run. `figure`
 * then collects one of the ratios from all runs. A limit of 0.09 means at most 9 percent of the
 * value for react-markdown.
 */
async function measureLongAnswer(browser: Browser, service: Service): Promise<Figure[]> {
  const answer = writeLongAnswer(ANSWER_LENGTH);
  const runs = await repeat(() => measureStream(browser, service, answer));
  const figure = (what: string, name: keyof (typeof runs)[number], limit: number): Figure => ({
    what: `Long answer: ${what}`,
    runs: runs.map((run) => run[name]),
    limit,
    unit: '×',
  });
  return [
    figure('its last quarter against its first', 'lastToFirst', 1.6),
    figure('longest tasks, against react-markdown', 'longest', 0.09),
    figure('time, against react-markdown', 'shareOfRival', 0.09),
  ];
}

async function measurePanes(browser: Browser, service: Service): Promise<Figure[]> {
  const answer = writeLongAnswer(PANE_ANSWER_LENGTH);
  const runs = await repeat(() => measureSixStreams(browser, service, answer));
  // On a busy machine, this figure can be 1.5 times as high as usual, because the page then draws fewer frames, with
  // more text in each. The limit allows for that.
  return [{ what: 'Six answers: longest tasks, against react-markdown', runs, limit: 0.45, unit: '×' }];
}

/**
 * The keys are the names that the command line accepts. The measurements run in the order of this
 * list, whatever the order of the arguments.
 */
const MEASUREMENTS = {
  scripts: measureScriptSizes,
  line: measureSlowLine,
  rest: measureIdleChat,
  scrolling: measureScrolling,
  typing: measureLetters,
  stream: measureLongAnswer,
  panes: measurePanes,
};

/**
 * Keeps two significant digits below 10 and whole numbers from there on: 0.0873 becomes 0.087,
 * 2.04 becomes 2, and 12.6 becomes 13.
 */
const format = (value: number) => (value < 10 ? String(Number(value.toPrecision(2))) : value.toFixed(0));

/** Prints the figure, and returns whether it is within its limit. */
function print({ what, runs, limit, unit }: Figure): boolean {
  // Compares the exact median, not the printed one. With a limit of 1.6, a median of 1.64 is
  // printed as 1.6 but is broken. NaN is never within a limit.
  const isKept = median(runs) <= limit;
  const columns = [
    isKept ? '  ok    ' : '  BROKEN',
    what.padEnd(54),
    `${format(median(runs))} ${unit}`.padStart(10),
    `limit ${limit} ${unit}`.padEnd(14),
    runs.length > 1 ? `runs: ${runs.map(format).join(', ')}` : '',
  ];
  console.log(columns.join('  '));
  return isKept;
}

const wanted = process.argv.slice(2);
/**
 * Without arguments, all measurements run. A name that isn't in the list selects nothing.
 */
const scenes = Object.entries(MEASUREMENTS).filter(([name]) => wanted.length === 0 || wanted.includes(name));
const executablePath = findBrowser() ?? installBrowser();
const { service, stop } = await startService();
const browser = await chromium.launch({ executablePath, args: ['--disable-smooth-scrolling'] });

const endAlone = () => {
  console.error('The browser ended before the last figure was taken.');
  process.exit(1);
};
// Ends the process with an error as soon as the browser disappears during a measurement.
browser.once('disconnected', endAlone);

try {
  // Starts as false if no measurement was selected, so a misspelt name fails instead of passing
  // without a figure.
  let areKept = scenes.length > 0;
  for (const [, measure] of scenes) {
    // `print` stands first, because `&&` would otherwise skip it after the first broken figure,
    // and the remaining figures would not appear.
    for (const figure of await measure(browser, service)) areKept = print(figure) && areKept;
  }
  // Sets only the exit code, because `process.exit` would end the process before the `finally`
  // block closes the browser and stops the service.
  process.exitCode = areKept ? 0 : 1;
} finally {
  // Closing the browser also fires `disconnected`, so the listener has to go first. Otherwise a
  // successful run would end with the error.
  browser.off('disconnected', endAlone);
  await browser.close();
  await stop();
}
