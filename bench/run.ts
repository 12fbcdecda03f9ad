// `npm run bench`: measures the built client in a real browser, prints each figure beside its limit, and fails when one
// is broken. `npm run bench -- stream` measures one thing alone; RUNS sets how often, and the median counts.
import { availableParallelism, loadavg } from 'node:os';
import { type Browser, chromium } from '@playwright/test';
import { findBrowser, installBrowser } from '../tests/browser';
import { type Service, startService } from '../tests/road';
import { openVisit } from './chatPage';
import { measureFirstVisit } from './firstVisit';
import { writeLongAnswer } from './longAnswer';
import { measureStream } from './longStream';
import { measureRival } from './rival';
import { measureScripts } from './scriptSize';
import { measureChatList, measureGallery, measureMessages } from './scrolling';
import { measureSixStreams } from './sixStreams';

const RUNS = Number(process.env.RUNS ?? 3);
const ANSWER_LENGTH = 200_000;
const SAMPLES = 40;
const PANE_ANSWER_LENGTH = 20_000;

interface Figure {
  what: string;
  runs: number[];
  limit: number;
  unit: string;
}

async function repeat<Result>(measure: () => Promise<Result>): Promise<Result[]> {
  const results: Result[] = [];
  for (let run = 0; run < RUNS; run += 1) results.push(await measure());
  return results;
}

async function measureScriptSizes(browser: Browser, service: Service): Promise<Figure[]> {
  const visitor = await browser.newPage();
  const signIn = await measureScripts(visitor, `${service.address}/auth/sign-in`);
  const { page } = await openVisit(browser, service);
  const chat = await measureScripts(page, `${service.address}/chat`);
  await Promise.all([visitor.close(), page.context().close()]);
  return [
    { what: 'Script of the sign-in page, compressed', runs: [signIn], limit: 180, unit: 'KB' },
    { what: 'Script of the chat page before a first answer', runs: [chat], limit: 275, unit: 'KB' },
  ];
}

async function measureSlowLine(browser: Browser, service: Service): Promise<Figure[]> {
  const runs = await repeat(() => measureFirstVisit(browser, service));
  return [{ what: 'First visit on a slow line, against its bytes alone', runs, limit: 2, unit: '×' }];
}

async function measureScrolling(browser: Browser, service: Service): Promise<Figure[]> {
  const chats = await repeat(() => measureChatList(browser, service));
  const messages = await repeat(() => measureMessages(browser, service));
  return [
    { what: 'Scrolling 2,000 chats: tasks longer than a frame', runs: chats, limit: 0, unit: '' },
    { what: 'Scrolling 1,000 messages: tasks longer than a frame', runs: messages, limit: 0, unit: '' },
  ];
}

async function measureLongAnswer(browser: Browser, service: Service): Promise<Figure[]> {
  const answer = writeLongAnswer(ANSWER_LENGTH);
  const states = Array.from({ length: SAMPLES }, (_, index) =>
    answer.slice(0, Math.round((answer.length * (index + 1)) / SAMPLES)),
  );
  const runs = await repeat(async () => {
    const ours = await measureStream(browser, service, answer, SAMPLES);
    const rivalMs = await measureRival(browser, states);
    return { ...ours, shareOfRival: ours.sampledMs / rivalMs };
  });
  return [
    {
      what: 'Long answer: its last quarter against its first',
      runs: runs.map((run) => run.lastToFirst),
      limit: 1.5,
      unit: '×',
    },
    { what: 'Long answer: longest task', runs: runs.map((run) => run.longestTaskMs), limit: 50, unit: 'ms' },
    { what: 'Long answer: slowest typed letter', runs: runs.map((run) => run.slowestLetterMs), limit: 50, unit: 'ms' },
    {
      what: 'Long answer: time against react-markdown',
      runs: runs.map((run) => run.shareOfRival),
      limit: 0.1,
      unit: '×',
    },
  ];
}

async function measurePanes(browser: Browser, service: Service): Promise<Figure[]> {
  const answer = writeLongAnswer(PANE_ANSWER_LENGTH);
  const runs = await repeat(() => measureSixStreams(browser, service, answer));
  return [{ what: 'Six answers at once: longest task', runs, limit: 50, unit: 'ms' }];
}

async function measurePictures(browser: Browser, service: Service): Promise<Figure[]> {
  const runs = await repeat(() => measureGallery(browser, service));
  return [{ what: 'Scrolling 2,000 pictures: tasks longer than a frame', runs, limit: 0, unit: '' }];
}

const SCENES = {
  scripts: measureScriptSizes,
  line: measureSlowLine,
  scrolling: measureScrolling,
  gallery: measurePictures,
  stream: measureLongAnswer,
  panes: measurePanes,
};

const median = (values: number[]) => [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;

const format = (value: number) => (value < 10 ? String(Math.round(value * 100) / 100) : value.toFixed(0));

/** Returns whether the figure keeps its limit. */
function print({ what, runs, limit, unit }: Figure): boolean {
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

/** Ratios bear a busy machine, times don't: typing above all, which waits for the whole browser. */
function warnOfLoad(): void {
  const load = loadavg()[0] ?? 0;
  const processors = availableParallelism();
  if (load < processors / 2) return;
  console.log(
    `\n  The machine is busy (load ${format(load)} on ${processors} processors): the times in ms are too long.`,
  );
}

const wanted = process.argv.slice(2);
const scenes = Object.entries(SCENES).filter(([name]) => wanted.length === 0 || wanted.includes(name));
warnOfLoad();
const executablePath = findBrowser() ?? installBrowser();
const { service, stop } = await startService();
const browser = await chromium.launch({ executablePath });

const endAlone = () => {
  console.error('The browser ended before the last figure was taken.');
  process.exit(1);
};
browser.once('disconnected', endAlone);

try {
  let areKept = scenes.length > 0;
  for (const [, measure] of scenes) {
    for (const figure of await measure(browser, service)) areKept = print(figure) && areKept;
  }
  process.exitCode = areKept ? 0 : 1;
} finally {
  browser.off('disconnected', endAlone);
  await browser.close();
  await stop();
}
