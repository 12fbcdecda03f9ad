/*
 * Runs the settings module against an imitated service, in which a save stays pending until the
 * test settles it. The mocked `saveUser` queues its requests in `requests`, and an accepted one
 * changes `stored`, from which the mocked `getUser` builds its answers. This lets a test look at a
 * setting while it is being saved, after a refusal, and after the user record has been replaced.
 * `beforeEach` empties both variables and both stores, because they would otherwise carry values
 * from one test into the next.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { UserRecord, UserSettings } from '~/foundation/api/types';
import { getUser, saveUser } from '~/foundation/api/userApi';
import { HttpError } from '~/foundation/http/httpError';
import { userStore } from '~/foundation/shell/user';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { readSetting, saveSetting } from './userSettings';

vi.mock('~/foundation/api/userApi');

/** These two variables imitate the service. Each request waits until the test accepts or refuses it. */
let stored: UserSettings;
let requests: { sent: UserSettings; accept: () => void; refuse: () => void }[];
const sent = () => requests.map((request) => request.sent);

beforeEach(() => {
  stored = {};
  requests = [];
  toastStore.setState({ shown: [] });
  userStore.setState({ user: { settings: {} } as UserRecord });
  vi.mocked(getUser).mockImplementation(async () => ({ settings: { ...stored } }) as UserRecord);
  // `saveSetting` reaches this call before its first `await`, so a test finds its request in
  // `requests` immediately after calling it.
  vi.mocked(saveUser).mockImplementation(
    ({ settings = {} }) =>
      new Promise((resolve, reject) => {
        const accept = () => {
          Object.assign(stored, settings);
          resolve({});
        };
        requests.push({ sent: settings, accept, refuse: () => reject(new HttpError(400, { message: 'Refused' })) });
      }),
  );
});

test('a missing setting has its default value, and choosing that value saves it once', async () => {
  expect([readSetting('perplexityTemperature'), readSetting('codeBlockStyle'), readSetting('isParsedLinks')]).toEqual([
    0.2,
    'auto',
    undefined,
  ]);
  // Null is already the default, but the account has no such key yet, so it counts as a change.
  // The second call finds the key and sends nothing.
  const saved = saveSetting('videoCameraControl', null);
  requests[0]?.accept();
  expect(await saved).toBe(true);
  expect(await saveSetting('videoCameraControl', null)).toBe(true);
  expect(sent()).toEqual([{ videoCameraControl: null }]);
});

test('after two quick changes, the service has the value that the screen shows', async () => {
  const saved = saveSetting('videoDuration', '10');
  saveSetting('videoDuration', '5');
  expect(readSetting('videoDuration')).toBe('5');

  requests[0]?.accept();
  // The second request follows only when the first save has finished and '10' turns out to differ
  // from the chosen '5'.
  await vi.waitFor(() => expect(sent()).toEqual([{ videoDuration: '10' }, { videoDuration: '5' }]));
  requests[1]?.accept();

  // The first promise also covers the second value, because one loop sends both.
  expect(await saved).toBe(true);
  expect([stored.videoDuration, readSetting('videoDuration')]).toEqual(['5', '5']);
});

test('after a refusal, the last saved value and the reason are shown', async () => {
  const first = saveSetting('openaiTemperature', 0.5);
  requests[0]?.accept();
  await first;

  const second = saveSetting('openaiTemperature', 1.5);
  requests[1]?.refuse();

  expect(await second).toBe(false);
  expect(readSetting('openaiTemperature')).toBe(0.5);
  expect(toastStore.getState().shown).toMatchObject([{ title: 'Refused', status: 'error' }]);
});

test('a user record that was loaded after one setting was saved does not undo another one that is being saved', async () => {
  const links = saveSetting('isParsedLinks', true);
  const streaming = saveSetting('isStreamingActive', true);
  requests[0]?.accept();
  await links;
  // The record loaded after the first save lacks this key, so the value must come from the
  // settings still being saved.
  expect(readSetting('isStreamingActive')).toBe(true);

  requests[1]?.accept();
  await streaming;
  expect(userStore.getState().user?.settings).toEqual({ isParsedLinks: true, isStreamingActive: true });
});

test('a saved value stays even if the user record cannot be loaded again', async () => {
  vi.mocked(getUser).mockRejectedValue(new HttpError(503, null));
  const saved = saveSetting('isStreamingActive', true);
  requests[0]?.accept();
  expect(await saved).toBe(true);
  expect(readSetting('isStreamingActive')).toBe(true);
});
