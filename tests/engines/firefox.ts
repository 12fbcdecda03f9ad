// Controls an ordinary Firefox through its protocol Marionette. A message consists of its length, a colon and JSON
// text.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Command, retryUntilSuccess, type Session } from './session';

/**
 * Port 0 lets Firefox choose a free port. It writes the number to a file in its profile, where
 * `openFirefox` reads it.
 */
const SETTINGS = {
  'marionette.port': 0,
  'app.update.disabledForTesting': true,
  'browser.shell.checkDefaultBrowser': false,
  'datareporting.policy.dataSubmissionEnabled': false,
  // Pretends that there is a mouse, because a machine without a screen has none.
  'ui.primaryPointerCapabilities': 6,
  'ui.allPointerCapabilities': 6,
};

/**
 * The two ends of the promise that `send` returned, kept until the reply with the same id arrives.
 */
interface PendingCommand {
  resolve: (value: unknown) => void;
  reject: (failure: Error) => void;
}

async function connectToFirefox(port: number) {
  const socket = connect(port, '127.0.0.1');
  await once(socket, 'connect');
  const waiting = new Map<number, PendingCommand>();
  let unread = Buffer.alloc(0);
  let count = 0;

  const receive = (message: unknown) => {
    // The first message isn't an array. It only describes the browser.
    if (!Array.isArray(message)) return;
    const [, id, error, result] = message;
    const { resolve, reject } = waiting.get(id) ?? {};
    waiting.delete(id);
    // Some results are wrapped in an object with a `value` field. These are unwrapped, so callers
    // get the same as from WebKit.
    if (error) reject?.(new Error(error.message || error.error));
    else resolve?.(result && 'value' in result ? result.value : result);
  };

  socket.on('data', (data) => {
    // A chunk can end in the middle of a message or hold several, so the rest is kept and the loop
    // takes out every complete one.
    unread = Buffer.concat([unread, data]);
    for (;;) {
      // For `5:[1,2]`, `start` is 2 and `end` is 7, which are the limits of the JSON text in
      // bytes.
      const start = unread.indexOf(':') + 1;
      const end = start + Number(unread.subarray(0, start - 1));
      if (start === 0 || unread.length < end) return;
      receive(JSON.parse(unread.toString('utf8', start, end)));
      unread = unread.subarray(end);
    }
  });
  // Without this, commands that still wait for a reply would wait forever.
  socket.on('close', () => {
    for (const { reject } of waiting.values()) reject(new Error('Firefox has ended.'));
  });

  const send = (command: Command | 'NewSession', parameters: object) =>
    new Promise<unknown>((resolve, reject) => {
      count += 1;
      // The entry is stored before the message is written, so the reply always finds it.
      waiting.set(count, { resolve, reject });
      const message = JSON.stringify([0, count, `WebDriver:${command}`, parameters]);
      // The length counts bytes, not characters: "é" is one character but two bytes.
      socket.write(`${Buffer.byteLength(message)}:${message}`);
    });
  return { send, close: () => socket.destroy() };
}

export async function openFirefox(program: string): Promise<Session> {
  const profile = mkdtempSync(join(tmpdir(), 'engines-'));
  // An array in a template is joined with commas, so an entry becomes
  // `user_pref("marionette.port",0);`.
  const settings = Object.entries(SETTINGS).map(
    (entry) => `user_pref(${entry.map((part) => JSON.stringify(part))});\n`,
  );
  writeFileSync(join(profile, 'user.js'), settings.join(''));
  const browser = spawn(program, ['--marionette', '--headless', '--no-remote', '--profile', profile], {
    stdio: 'ignore',
  });
  // Listens from the start, so that an early exit isn't missed when `end` waits for it.
  const ended = once(browser, 'exit');
  // Reading throws until Firefox has created the file, so this also waits for the browser to
  // start.
  const port = await retryUntilSuccess(async () => Number(readFileSync(join(profile, 'MarionetteActivePort'), 'utf8')));
  const { send, close } = await connectToFirefox(port);
  await send('NewSession', {});
  return {
    send,
    end: async () => {
      close();
      browser.kill();
      // The profile is deleted only after Firefox has ended, because a running browser still
      // writes to it.
      await ended;
      rmSync(profile, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}
