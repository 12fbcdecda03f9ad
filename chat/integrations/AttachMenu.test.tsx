// @vitest-environment jsdom
import { MantineProvider } from '@mantine/core';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { readAttachments, removeDocument } from '~/attachments/attachments';
import { errorResponse, fakeService } from '~/foundation/http/testing/fakeService';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { sendMessage } from '../conversation/sendMessage';
import { currentChat } from '../openedChat';
import { closePage, openPage, settle } from '../testing/pageFixture';
import AttachMenu from './AttachMenu';
import { type DrivePicker, googleDrivePicker } from './drivePicker';

/**
 * The fake pickers return this file, and its three values reappear in the request that asks the
 * service to read it.
 */
const PLAN = { id: 'g1', name: 'Plan.pdf', mimeType: 'application/pdf' };
/**
 * With these answers the drive counts as connected, because the status names the provider
 * `google`, and 'key' is the first token that the picker gets.
 */
const CONNECTED = {
  'GET /integrations/status': { providers: [{ provider: 'google', scopes: [] }] },
  'GET /integrations/google/token': { accessToken: 'key' },
};

/**
 * Titles appear here as bare translation keys, such as 'file_downloaded' for
 * 'common:file_downloaded', unless the service has sent its own message.
 */
const said = () => toastStore.getState().shown.map(({ title }) => title);
/**
 * The async `act` also flushes the promises and state updates that the click sets off before the
 * next step looks at the page.
 */
const press = (button: HTMLElement) => act(async () => fireEvent.click(button));

/**
 * Goes through the menu as far as the drive. A method that the test doesn't pass resolves with
 * undefined, which means a cancelled picker or a failed sign-in.
 */
async function chooseDrive(picker: Partial<DrivePicker>) {
  const { key } = currentChat();
  const whole = { pick: async () => undefined, signIn: async () => undefined, ...picker };
  render(
    <MantineProvider env="test">
      <AttachMenu draftKey={key} picker={whole} />
    </MantineProvider>,
  );
  await press(screen.getByRole('button', { name: 'upload_file' }));
  await press(screen.getByText('Google Drive'));
  // The click only starts `attachFromDrive`; its requests and the picker still need time to
  // finish.
  await act(settle);
}

beforeEach(() => {
  openPage({ chats: [], settings: { isStreamingActive: true } });
});
afterEach(closePage);

test('the service reads a file from the drive, and its text is sent with the question', async () => {
  const { sent } = fakeService({
    ...CONNECTED,
    'POST /integrations/files/process': { text: 'Friday at ten', fileId: 'd7' },
    'POST /message/context': { id: 9 },
  });
  const pick = vi.fn(async () => PLAN);
  await chooseDrive({ pick });
  // The service's token is tried first, without any sign-in.
  expect(pick).toHaveBeenCalledWith('key');
  expect(sent('POST /integrations/files/process')).toEqual([
    { provider: 'google', fileId: 'g1', fileName: 'Plan.pdf', mimeType: 'application/pdf', from: 1 },
  ]);
  expect(said()).toEqual(['file_downloaded']);

  sendMessage(currentChat().key, 'When do we meet?');
  await settle();
  // The text of the file follows the typed question after a space, and the file's id goes along.
  expect(sent('POST /message/streaming')).toMatchObject([{ text: 'When do we meet? Friday at ten', fileId: 'd7' }]);
});

test('no toast appears for a file that the user has removed while the service was reading it', async () => {
  const { key } = currentChat();
  fakeService({
    ...CONNECTED,
    'POST /integrations/files/process': () => {
      // Runs while the request is being answered, so the file is gone before its text arrives. The
      // text must then neither bring the document back nor count as attached.
      removeDocument(key);
      return { text: 'Friday at ten', fileId: 'd7' };
    },
  });
  await chooseDrive({ pick: async () => PLAN });
  expect([said(), readAttachments(key).document]).toEqual([[], null]);
});

test("if the picker fails with the service's token, the user signs in to Google", async () => {
  fakeService({ ...CONNECTED, 'POST /integrations/files/process': () => errorResponse(502, { message: 'Gone' }) });
  // Fails for 'key' and succeeds for 'own key', so the order is pick, sign in, pick again. The
  // service then refuses to read the file, which leaves its message 'Gone' as the only toast and
  // no document.
  const pick = vi.fn(async (token: string) => {
    if (token === 'key') throw new Error('Not loaded');
    return PLAN;
  });
  await chooseDrive({ pick, signIn: async () => 'own key' });
  expect(pick).toHaveBeenLastCalledWith('own key');
  expect([said(), readAttachments(currentChat().key).document]).toEqual([['Gone'], null]);
});

/** Imitates Google's scripts: first the picker opens and fails, then the browser blocks the window for signing in. */
function bringFailingGoogle() {
  // Keeps the callback that `pick` registers, so that the fake picker can answer once it is shown.
  let answer = (_: { action: string }) => {};
  class PickerBuilder {
    enableFeature = () => this;
    setAppId = () => this;
    setOAuthToken = () => this;
    setDeveloperKey = () => this;
    addView = () => this;
    setCallback(callback: typeof answer) {
      answer = callback;
      return this;
    }
    /**
     * Only showing the picker answers with an error. `pick` reacts by hiding it, and an answer to
     * that too would call the callback without end.
     */
    build = () => ({ setVisible: (isVisible: boolean) => isVisible && answer({ action: 'error' }) });
  }
  class DocsView {
    setMimeTypes = () => this;
    setSelectFolderEnabled = () => this;
  }
  // Asking for a token reports an error at once, so `signIn` resolves with undefined and the
  // picker's own failure is what reaches the toast.
  const initTokenClient = (request: { error_callback: () => void }) => ({ requestAccessToken: request.error_callback });
  vi.stubGlobal('gapi', { load: (_: string, { callback }: { callback: () => void }) => callback() });
  vi.stubGlobal('google', {
    picker: { DocsView, Feature: {}, PickerBuilder },
    accounts: { oauth2: { initTokenClient } },
  });
  // The script never enters the page, so nothing is fetched. Its `onload` runs in a microtask,
  // after `append` has returned, as a real load event would.
  vi.spyOn(document.head, 'append').mockImplementation((script) => {
    queueMicrotask(() => (script as HTMLScriptElement).onload?.(new Event('load')));
  });
}

test('a failing picker shows an error and can be opened again', async () => {
  bringFailingGoogle();
  fakeService(CONNECTED);
  await chooseDrive(googleDrivePicker);
  expect(said()).toEqual(['error']);
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'upload_file' }).disabled).toBe(false);
});

test('connecting a drive requests all permissions in their order, and never opens an unsafe address', async () => {
  // A mock function, so that the test can count the loads and change the answer later on.
  const config = vi.fn<() => unknown>(() => [{ provider: 'google', scopes: [{ key: 'read' }, { key: 'list' }] }]);
  const { sent } = fakeService({
    'GET /integrations/status': () => errorResponse(500),
    'GET /integrations/config': config,
    'POST /integrations/google/auth-url': { url: 'javascript:alert(1)' },
  });
  await chooseDrive({});
  await press(screen.getByText('connect'));
  await act(settle);
  // The failing status request counts as a drive that isn't connected, which is why the dialog has
  // opened. The keys keep the order of the configuration.
  expect(sent('POST /integrations/google/auth-url')).toEqual([{ scopeKeys: ['read', 'list'] }]);
  expect(said()).toEqual(['error']);

  // The permissions are loaded each time the dialog opens.
  toastStore.setState({ shown: [] });
  expect(config).toHaveBeenCalledTimes(1);
  // Without an entry for the provider there are no permissions to request, so connecting must end
  // in an error before any address is requested.
  config.mockReturnValue([]);
  // Removes the first menu; otherwise two buttons named 'upload_file' would be on the page and
  // `getByRole` would throw.
  cleanup();
  await chooseDrive({});
  expect(config).toHaveBeenCalledTimes(2);
  await press(screen.getByText('connect'));
  await act(settle);
  // Still the one request from the first dialog.
  expect(sent('POST /integrations/google/auth-url')).toHaveLength(1);
  expect(said()).toEqual(['error']);
});
