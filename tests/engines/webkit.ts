// Controls WebKitGTK's browser, which has Safari's engine. The browser runs on a virtual screen of its own, where its
// window always has the focus.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createServer } from 'node:net';
import { type Command, retryUntilSuccess, type Session } from './session';

/**
 * The paths follow the session's own path. `:id` stands for the element's id, which `send` fills
 * in.
 */
const PATHS: Record<Command, string> = {
  SetWindowRect: '/window/rect',
  Navigate: '/url',
  Refresh: '/refresh',
  ExecuteScript: '/execute/sync',
  FindElement: '/element',
  ElementClick: '/element/:id/click',
  ElementSendKeys: '/element/:id/value',
  TakeScreenshot: '/screenshot',
};

async function findFreePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  // The address has to be read before the server closes, because a closed server has none. Closing
  // frees the port for the driver.
  const address = server.address();
  server.close();
  return typeof address === 'object' && address ? address.port : 0;
}

/** Starts a virtual screen, and returns its process and its number once it is ready. */
async function openScreen() {
  // With `-displayfd 1`, Xvfb picks a free screen number and writes it to its output once it is
  // ready. An output of "99" becomes the display ":99".
  const screen = spawn('Xvfb', ['-displayfd', '1', '-screen', '0', '1440x900x24'], {
    stdio: ['ignore', 'pipe', 'ignore'],
  });
  const [number] = await once(screen.stdout, 'data');
  return { screen, DISPLAY: `:${String(number).trim()}` };
}

export async function openWebKit(program: string): Promise<Session> {
  // The screen comes first, because the driver gets its number through the environment and passes
  // it on to the browser.
  const { screen, DISPLAY } = await openScreen();
  const port = await findFreePort();
  const driver = spawn(program, [`--port=${port}`], {
    stdio: 'ignore',
    env: {
      ...process.env,
      DISPLAY,
      LANG: 'en_US.UTF-8',
      WEBKIT_DISABLE_DMABUF_RENDERER: '1',
      LIBGL_ALWAYS_SOFTWARE: '1',
    },
  });

  async function call(method: string, path: string, body?: object) {
    const answer = await fetch(`http://127.0.0.1:${port}${path}`, { method, body: body && JSON.stringify(body) });
    // WebDriver wraps results and errors alike in `value`, so the status decides which of them it
    // is.
    const { value } = await answer.json();
    if (!answer.ok) throw new Error(value.message || value.error);
    return value;
  }

  // Requests fail until the driver listens, so this repeats them before a session is requested.
  await retryUntilSuccess(() => call('GET', '/status'));
  const { sessionId } = await call('POST', '/session', { capabilities: {} });
  return {
    // The element's id belongs in the path, and the other parameters form the body. A screenshot
    // is a GET request, which can't have a body.
    send: (command, { id, ...parameters }) => {
      const path = `/session/${sessionId}${PATHS[command].replace(':id', String(id))}`;
      return command === 'TakeScreenshot' ? call('GET', path) : call('POST', path, parameters);
    },
    end: async () => {
      // Ends the session while the driver still runs, because the driver is what closes the
      // browser.
      await call('DELETE', `/session/${sessionId}`);
      driver.kill();
      screen.kill();
    },
  };
}
