// The user's preferences, read with their defaults and saved one at a time.
import { create } from 'zustand';
import type { UserRecord, UserSettings } from '~/foundation/api/types';
import { saveUser } from '~/foundation/api/userApi';
import { isRefusal, toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { pollAccountUntil } from '~/foundation/shell/pollAccountUntil';
import { refetchUser, userStore } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';

/**
 * What a missing setting means. Three have no entry, since their readers differ: links are asked about unless
 * `isParsedLinks` is false, and each media screen has a shape of its own to begin with.
 */
export const defaults = {
  codeBlockStyle: 'auto',
  isStreamingActive: false,
  isPotentialQuestionsActive: false,
  isAllowedToShowCategory: false,
  isShowContextLengthInfo: false,
  isSortedModels: false,

  openaiTemperature: 1,
  claudeTemperature: 1,
  geminiTemperature: 1,
  perplexityTemperature: 0.2,
  grokTemperature: 1,
  deepseekTemperature: 1,
  qwenTemperature: 1,

  isPhotoAllowedToSendToBot: false,

  videoDuration: '5',
  soraVideoDuration: '4',
  videoCameraControl: null,
  seedanceCameraFixed: false,
  isVideoAllowedToSendToBot: false,

  onboardingGoals: [],
  onboardingResponseLength: '',
  onboardingStyle: '',
  onboardingAboutUser: '',
  onboardingCustomInstructions: '',
} satisfies UserSettings;

type SettingKey = keyof UserSettings;
type Known<Key extends SettingKey> = NonNullable<UserSettings[Key]>;
type Setting<Key extends SettingKey> =
  Known<Key> | (Key extends keyof typeof defaults ? (null extends (typeof defaults)[Key] ? null : never) : undefined);

/** Values that were chosen and are still on their way to the service. */
const unsavedSettings = create<UserSettings>(() => ({}));

const latestValueOf = <Key extends SettingKey>(key: Key, chosen: UserSettings, stored?: UserSettings) =>
  key in chosen ? chosen[key] : stored?.[key];

const settingOf = <Key extends SettingKey>(key: Key, chosen: UserSettings, stored?: UserSettings) =>
  (latestValueOf(key, chosen, stored) ?? (defaults as UserSettings)[key]) as Setting<Key>;

export const readSetting = <Key extends SettingKey>(key: Key): Setting<Key> =>
  settingOf(key, unsavedSettings.getState(), userStore.getState().user?.settings);

/** For requests that leave out what was never chosen. */
export const readSettingWithoutDefault = <Key extends SettingKey>(key: Key): UserSettings[Key] =>
  latestValueOf(key, unsavedSettings.getState(), userStore.getState().user?.settings);

/** The latest choice, shown before the service has it and taken back when the service refuses. */
export function useSetting<Key extends SettingKey>(key: Key): Setting<Key> {
  const chosen = unsavedSettings();
  return userStore(({ user }) => settingOf(key, chosen, user?.settings));
}

const saving = new Map<SettingKey, Promise<boolean>>();

/** A setting that the service doesn't have is none of the values: its default is the client's, and may change. */
function isLatest<Key extends SettingKey>(key: Key, value: UserSettings[Key]): boolean {
  const latest = { ...userStore.getState().user?.settings, ...unsavedSettings.getState() };
  return key in latest && JSON.stringify(value) === JSON.stringify(latest[key]);
}

/** As the settings screens do it: the user is told that the new value is saved. */
export async function saveSettingAndToast<Key extends SettingKey>(
  key: Key,
  value: UserSettings[Key],
): Promise<boolean> {
  if (isLatest(key, value)) return true;
  // Changes that follow each other quickly end in one save, and in one message.
  const isFirst = !saving.has(key);
  const isSaved = await saveSetting(key, value);
  if (isSaved && isFirst) toasts.successToast(translate('common:data_updated'));
  return isSaved;
}

/**
 * Resolves with whether the service has the latest value. A failure is told to the user here, a success is not. With
 * `isSentAnyway`, a value that this window knows as saved is sent too: another may have changed it.
 */
export function saveSetting<Key extends SettingKey>(
  key: Key,
  value: UserSettings[Key],
  { isSentAnyway = false } = {},
): Promise<boolean> {
  const isUnchanged = !isSentAnyway && isLatest(key, value);
  if (!isUnchanged) unsavedSettings.setState({ [key]: value });
  const running = saving.get(key);
  if (running || isUnchanged) return running ?? Promise.resolve(true);

  const save = sendLatest(key);
  saving.set(key, save);
  return save;
}

/** Waits for what is still being saved of these. False when the service has not taken all of it. */
export const waitForSavedSettings = async (keys: readonly SettingKey[]): Promise<boolean> =>
  !(await Promise.all(keys.map((key) => saving.get(key)))).includes(false);

/** One request at a time for each setting, until the last value chosen meanwhile has been sent. */
async function sendLatest(key: SettingKey): Promise<boolean> {
  for (;;) {
    const value = unsavedSettings.getState()[key];
    const failure = await send(key, value);
    if (unsavedSettings.getState()[key] !== value) continue;

    saving.delete(key);
    unsavedSettings.setState(({ [key]: _settled, ...others }) => others, true);
    if (failure) toastFailure(failure, 'common:error');
    return !failure;
  }
}

async function send(key: SettingKey, value: unknown): Promise<unknown> {
  try {
    await saveUser({ settings: { [key]: value } });
  } catch (failure) {
    // Where only the answer got lost, the account has the value.
    const isSaved = ({ settings }: UserRecord) => JSON.stringify(settings?.[key]) === JSON.stringify(value);
    return isRefusal(toHttpError(failure)) || !(await pollAccountUntil(isSaved, 1)) ? failure : undefined;
  }
  userStore.setState(({ user }) => ({ user: user && { ...user, settings: { ...user.settings, [key]: value } } }));
  await refetchUser();
}
