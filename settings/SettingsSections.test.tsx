// @vitest-environment jsdom
import { MantineProvider } from '@mantine/core';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { UserRecord } from '~/foundation/api/types';
import { getUser, saveUser } from '~/foundation/api/userApi';
import { httpClient } from '~/foundation/http/httpClient';
import { HttpError } from '~/foundation/http/httpError';
import { nativeBridge, setNativeBridge } from '~/foundation/native/nativeBridge';
import { createFakeBridge } from '~/foundation/native/testing/fakeBridge';
import { dialogStore } from '~/foundation/shell/dialogs';
import { userStore } from '~/foundation/shell/user';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { saveAnswers } from './onboardingApi';
import { SettingsSections } from './SettingsSections';

vi.mock('~/foundation/api/userApi');
vi.mock('./onboardingApi', async (original) => ({
  ...(await original<typeof import('./onboardingApi')>()),
  useOnboardingQuestions: () => ({ data: undefined, mutate: async () => {} }),
  saveAnswers: vi.fn(),
}));

const user = { id: 7, telegramId: '5', maxMessageContextLengthBySubscription: 100_000, settings: {} } as UserRecord;

beforeEach(() => {
  vi.mocked(saveAnswers).mockReset().mockResolvedValue({});
  vi.mocked(saveUser).mockReset().mockResolvedValue({});
  vi.mocked(getUser).mockImplementation(async () => userStore.getState().user as UserRecord);
  toastStore.setState({ shown: [] });
  userStore.setState({ user });
});

afterEach(() => {
  cleanup();
  window.history.replaceState(null, '', '/');
});

function open(section = '') {
  window.history.replaceState(null, '', `/?open=${section}`);
  render(
    <MantineProvider env="test">
      <SettingsSections />
    </MantineProvider>,
  );
}

const control = (testId: string) => document.querySelector(`[data-test-id="${testId}"]`) as HTMLInputElement;
const press = (testId: string) => act(async () => void fireEvent.click(control(testId)));
const sent = () => vi.mocked(saveUser).mock.calls.map(([changes]) => changes);
const toasts = () => toastStore.getState().shown.map(({ title }) => title);

test.each([
  ['', 'settings_page_is_streaming_active', { settings: { isStreamingActive: true } }],
  ['', 'settings_page_is_parsed_links', { settings: { isParsedLinks: true } }],
  ['video', 'video_setting_ratio_16:9', { settings: { videoAspectRatio: '16:9' } }],
  ['video', 'video_modal_settings_duration_10', { settings: { videoDuration: '10' } }],
  ['video', 'video_modal_settings_duration_12', { settings: { soraVideoDuration: '12' } }],
  ['video', 'video_modal_settings_camera_control_auto', { settings: { videoCameraControl: null } }],
  ['video', 'video_modal_settings_seedance_camera_fixed', { settings: { seedanceCameraFixed: true } }],
  ['image', 'image_setting_ratio_9:16', { settings: { imageAspectRatio: '9:16' } }],
  ['image', 'is_agree_share_images', { isAgreeShareImages: true }],
])('in %j, %s sends %j and nothing else', async (section, testId, change) => {
  open(section);
  await press(testId);
  expect(sent()).toEqual([change]);
  expect(toasts()).toEqual(['data_updated']);
});

test('pressing the chosen camera move or picture ratio again resets it', async () => {
  open('video');
  await press('video_modal_settings_camera_control_down_back');
  await press('video_modal_settings_camera_control_down_back');
  cleanup();
  open('image');
  await press('image_setting_ratio_1:1');
  await press('image_setting_ratio_1:1');
  expect(sent().map(({ settings }) => Object.values(settings ?? {})[0])).toEqual(['down_back', null, '1:1', 'auto']);
});

test('a setting that the service refuses is undone, and the reason is shown', async () => {
  vi.mocked(saveUser).mockRejectedValue(new HttpError(403, { message: 'Not on this plan' }));
  open('image');
  await press('image_setting_ratio_1:1');
  await press('is_agree_share_images');
  expect(control('image_setting_ratio_1:1').getAttribute('aria-pressed')).toBe('false');
  expect(control('is_agree_share_images').checked).toBe(false);
  expect(toasts()).toEqual(['Not on this plan']);
});

test("the context limit is the user's own, and only an edited one is sent", async () => {
  userStore.setState({ user: { ...user, settings: { maxContextLength: 9000 } } });
  open();
  const field = control('settings_page_set_max_context_length');
  const leaveWith = async (text?: string) => {
    if (text !== undefined) fireEvent.change(field, { target: { value: text } });
    await act(async () => void fireEvent.blur(field));
  };
  await leaveWith();
  await leaveWith('');
  await leaveWith('abc');
  expect([field.value, sent()]).toEqual(['9000', []]);

  await leaveWith('12 000');
  expect(sent()).toEqual([{ settings: { maxContextLength: 12_000 } }]);
  expect(field.value).toBe('12000');
});

test('an answer is saved in the settings before the questionnaire, and a refused text is kept', async () => {
  const leavePage = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  vi.mocked(saveUser).mockRejectedValueOnce(new HttpError(500, null));
  open('onboarding');
  fireEvent.change(control('settings_page_set_about_user'), { target: { value: 'A gardener' } });
  // The user goes back while the field still has the focus, and then opens the settings again.
  await act(async () => cleanup());
  expect(sent()).toEqual([{ settings: { onboardingAboutUser: 'A gardener' } }]);
  expect(saveAnswers).not.toHaveBeenCalled();
  expect(leavePage()).toBe(false);
  open('onboarding');
  expect(control('settings_page_set_about_user').value).toBe('A gardener');

  await act(async () => void fireEvent.blur(control('settings_page_set_about_user')));
  await waitFor(() => expect(saveAnswers).toHaveBeenCalledWith({ onboardingAboutUser: 'A gardener' }));
  await waitFor(() => expect(leavePage()).toBe(true));
});

test('the settings show what another device has saved since the page was loaded, but keep a text that is being typed', async () => {
  const settings = { onboardingAboutUser: 'A gardener', onboardingCustomInstructions: 'Short. Formal.' };
  vi.mocked(getUser).mockResolvedValue({ ...user, settings });
  open('onboarding');
  fireEvent.change(control('settings_page_set_about_user'), { target: { value: 'A cook' } });
  await waitFor(() => expect(control('settings_page_set_user_instruction').value).toBe('Short. Formal.'));
  expect(control('settings_page_set_about_user').value).toBe('A cook');
});

test('without a linked Telegram account, a button to link one replaces the switch', async () => {
  userStore.setState({ user: { ...user, telegramId: null } });
  open('video');
  fireEvent.click(screen.getByText('link_account'));
  expect(dialogStore.getState().telegramLink).toEqual({});
});

test.each([
  ['that found nothing', async () => ({ updateAvailable: false }), 'latest_version_installed'],
  ['that failed', async () => Promise.reject(new HttpError(500, null)), 'unknown_error_repeat'],
])('in the phone app, a check for updates %s shows a message', async (_, answer, message) => {
  const browser = nativeBridge();
  vi.stubGlobal('fetch', async () => Response.json({ bundleId: '1' }));
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(httpClient, 'getData').mockImplementation(answer as typeof httpClient.getData);
  setNativeBridge(createFakeBridge());
  open();
  fireEvent.click(screen.getByText('check_updates'));
  await waitFor(() => expect(toasts()).toEqual([message]));
  setNativeBridge(browser);
});
