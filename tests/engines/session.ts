// A page in a browser that speaks the W3C's WebDriver, which any of them does in one way or another.
import { writeFileSync } from 'node:fs';
import { setTimeout as sleep } from 'node:timers/promises';

/** The commands that the main road needs, by the names that the standard gives them. */
export type Command =
  | 'SetWindowRect'
  | 'Navigate'
  | 'Refresh'
  | 'ExecuteScript'
  | 'FindElement'
  | 'ElementClick'
  | 'ElementSendKeys'
  | 'TakeScreenshot';

export interface Session {
  send: (command: Command, parameters: Record<string, unknown>) => Promise<unknown>;
  end: () => Promise<void>;
}

/** What the standard calls an element's id. */
const ELEMENT = 'element-6066-11e4-a52e-4f735466cecf';
const PATIENCE_MS = 60_000;

/** Looks again and again until it no longer fails. */
export async function retryUntilSuccess<Result>(look: () => Promise<Result>): Promise<Result> {
  for (const end = Date.now() + PATIENCE_MS; ; await sleep(100)) {
    try {
      return await look();
    } catch (failure) {
      if (Date.now() > end) throw failure;
    }
  }
}

export class EnginePage {
  constructor(readonly session: Session) {}

  resize = (width: number, height: number) => this.session.send('SetWindowRect', { x: 0, y: 0, width, height });
  open = (url: string) => this.session.send('Navigate', { url });
  reload = () => this.session.send('Refresh', {});

  /** Runs a function in the page, which knows nothing of what stands around it here. */
  run<Values extends unknown[], Result>(work: (...values: Values) => Result, ...args: Values) {
    // What compiles this file names each inner function by a function of its own.
    const script = `const __name = (work) => work; return (${work})(...arguments)`;
    return this.session.send('ExecuteScript', { script, args }) as Promise<Result>;
  }

  /** Waits until the function finds in the page what it looks for. */
  see<Values extends unknown[]>(what: string, look: (...values: Values) => unknown, ...values: Values) {
    return retryUntilSuccess(async () => {
      if (!(await this.run(look, ...values))) throw new Error(`Not seen: ${what}`);
    });
  }

  private async find(css: string): Promise<string> {
    const found = await this.session.send('FindElement', { using: 'css selector', value: css });
    return (found as Record<string, string>)[ELEMENT] ?? '';
  }

  private place = (css: string) =>
    this.run((css) => JSON.stringify(document.querySelector(css)?.getBoundingClientRect()), css);

  /** Once it rests: a press on what moves lands beside it. */
  click = (css: string) =>
    retryUntilSuccess(async () => {
      const before = await this.place(css);
      const id = await this.find(css);
      if ((await this.place(css)) !== before) throw new Error(`Still moving: ${css}`);
      await this.session.send('ElementClick', { id });
    });

  /** Types into a field, or gives it a file by its path. */
  type = async (css: string, text: string) => {
    const id = await retryUntilSuccess(() => this.find(css));
    await this.session.send('ElementSendKeys', { id, text });
  };

  async picture(file: string) {
    writeFileSync(file, String(await this.session.send('TakeScreenshot', { full: false })), 'base64');
  }
}
