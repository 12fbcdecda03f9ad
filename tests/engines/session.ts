// Controls a page in any browser through WebDriver, the W3C's standard, which all browsers support in some form.
import { writeFileSync } from 'node:fs';
import { setTimeout as sleep } from 'node:timers/promises';

/** The commands that the tests in `everydayTasks.ts` need, with their names from the standard. */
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

/** The name of the field that contains an element's id. The standard defines this name. */
const ELEMENT = 'element-6066-11e4-a52e-4f735466cecf';
const RETRY_TIMEOUT_MS = 60_000;

/** Calls the function until it no longer throws, and returns its result. After a minute, throws its last error. */
export async function retryUntilSuccess<Result>(look: () => Promise<Result>): Promise<Result> {
  for (const end = Date.now() + RETRY_TIMEOUT_MS; ; await sleep(100)) {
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

  /**
   * Runs a function in the page. The browser gets the function as text, so it can't use anything else from its file.
   */
  run<Values extends unknown[], Result>(work: (...values: Values) => Result, ...args: Values) {
    // The compiler adds calls of a function `__name` around inner functions. The page doesn't have this function.
    const script = `const __name = (work) => work; return (${work})(...arguments)`;
    return this.session.send('ExecuteScript', { script, args }) as Promise<Result>;
  }

  /** Waits until the function returns a truthy value in the page. */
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

  /** Clicks an element once it has stopped moving, because a click on a moving element misses it. */
  click = (css: string) =>
    retryUntilSuccess(async () => {
      const before = await this.place(css);
      const id = await this.find(css);
      if ((await this.place(css)) !== before) throw new Error(`Still moving: ${css}`);
      await this.session.send('ElementClick', { id });
    });

  /** Types into a text field. For a file field, the text is the path of a file. */
  type = async (css: string, text: string) => {
    const id = await retryUntilSuccess(() => this.find(css));
    await this.session.send('ElementSendKeys', { id, text });
  };

  async picture(file: string) {
    writeFileSync(file, String(await this.session.send('TakeScreenshot', { full: false })), 'base64');
  }
}
