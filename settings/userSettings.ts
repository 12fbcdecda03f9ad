// Reads the user's settings with their defaults, and saves each changed setting with a request of its own.
import { create } from 'zustand';
import type { UserRecord, UserSettings } from '~/foundation/api/types';
import { saveUser } from '~/foundation/api/userApi';
import { isRefusal, toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { pollAccountUntil } from '~/foundation/shell/pollAccountUntil';
import { refetchUser, userStore } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';

/**
 * The values of settings that the user has never changed. Five settings have no entry. While the user hasn't set them:
 * - `maxContextLength`: the limit of the plan applies.
 * - `isParsedLinks`: if a message contains links, the chat asks the user whether the service should read the linked
 *   pages. This is the same as when the setting is on, although the settings show the switch as off.
 * - `imageAspectRatio`: the studio uses 16:9, although the settings show no choice.
 * - `videoAspectRatio`: the order for a film contains no aspect ratio, although the settings show 16:9.
 * - `onboardingExperience`: the user hasn't said yet how well they know AI models.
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

/** Values that the user has chosen, and that are still being saved. */
const unsavedSettings = create<UserSettings>(() => ({}));

const latestValueOf = <Key extends SettingKey>(key: Key, chosen: UserSettings, stored?: UserSettings) =>
  key in chosen ? chosen[key] : stored?.[key];

const settingOf = <Key extends SettingKey>(key: Key, chosen: UserSettings, stored?: UserSettings) =>
  (latestValueOf(key, chosen, stored) ?? (defaults as UserSettings)[key]) as Setting<Key>;

/** Returns the value of a setting, or its default. For use outside of components. */
export const readSetting = <Key extends SettingKey>(key: Key): Setting<Key> =>
  settingOf(key, unsavedSettings.getState(), userStore.getState().user?.settings);

/** Returns undefined for a setting that the user has never changed, so that requests can leave it out. */
export const readSettingWithoutDefault = <Key extends SettingKey>(key: Key): UserSettings[Key] =>
  latestValueOf(key, unsavedSettings.getState(), userStore.getState().user?.settings);

/**
 * Returns the value of a setting, or its default. A new value applies as soon as the user chooses it. If the service
 * refuses the new value, the old one returns.
 */
export function useSetting<Key extends SettingKey>(key: Key): Setting<Key> {
  const chosen = unsavedSettings();
  return userStore(({ user }) => settingOf(key, chosen, user?.settings));
}

const saving = new Map<SettingKey, Promise<boolean>>();

/**
 * Returns whether this value is already saved or being saved. If the service has no value for a setting, even the
 * default counts as a new value, because the default belongs to the client and may change.
 */
function isLatest<Key extends SettingKey>(key: Key, value: UserSettings[Key]): boolean {
  const latest = { ...userStore.getState().user?.settings, ...unsavedSettings.getState() };
  return key in latest && JSON.stringify(value) === JSON.stringify(latest[key]);
}

/** Saves a setting and shows a toast after success, as the settings screens need it. */
export async function saveSettingAndToast<Key extends SettingKey>(
  key: Key,
  value: UserSettings[Key],
): Promise<boolean> {
  if (isLatest(key, value)) return true;
  // Several quick changes of a setting cause only one toast.
  const isFirst = !saving.has(key);
  const isSaved = await saveSetting(key, value);
  if (isSaved && isFirst) toasts.successToast(translate('common:data_updated'));
  return isSaved;
}

/**
 * Saves a setting on the service. If that fails, shows an error and resolves with false. With `isSentAnyway`, sends the
 * value even if it seems to be saved already, because another browser tab may have changed the setting.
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

/** Waits until these settings are saved. Resolves with false if one of them couldn't be saved. */
export const waitForSavedSettings = async (keys: readonly SettingKey[]): Promise<boolean> =>
  !(await Promise.all(keys.map((key) => saving.get(key)))).includes(false);

/** Sends one request at a time for each setting, until the latest value has been sent. */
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
    // If only the response was lost, the account has the value.
    const isSaved = ({ settings }: UserRecord) => JSON.stringify(settings?.[key]) === JSON.stringify(value);
    return isRefusal(toHttpError(failure)) || !(await pollAccountUntil(isSaved, 1)) ? failure : undefined;
  }
  userStore.setState(({ user }) => ({ user: user && { ...user, settings: { ...user.settings, [key]: value } } }));
  await refetchUser();
}
