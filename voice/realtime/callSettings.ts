// The settings of realtime calls. The browser stores them for the next call.
import { storageKeys } from '~/foundation/config/storageKeys';
import { useLocalStorageState } from '~/foundation/config/useLocalStorageState';
import type { RealtimeModelId } from '~/models/modelIds';
import type { CallSettings, RealtimeVoice } from '../voiceApi';

/** The settings of realtime calls, and a function that changes them. */
export interface CallSettingsState {
  /** False until the stored settings have been read. */
  isReady: boolean;
  /** Empty instructions mean the default ones. */
  settings: CallSettings;
  change: (changes: Partial<CallSettings>) => void;
}

/** Returns the stored settings of realtime calls, and a function that changes them. */
export function useCallSettings(): CallSettingsState {
  const [instructions, setInstructions] = useLocalStorageState<string>(storageKeys.REALTIME_INSTRUCTIONS, '');
  const [voice = 'alloy', setVoice] = useLocalStorageState<RealtimeVoice>(storageKeys.REALTIME_VOICE, 'alloy');
  const [model = 'gpt-4o-realtime', setModel] = useLocalStorageState<RealtimeModelId>(
    storageKeys.REALTIME_MODEL,
    'gpt-4o-realtime',
  );

  return {
    isReady: instructions !== undefined,
    settings: { instructions: instructions ?? '', voice, model },
    change(changes) {
      if (changes.instructions !== undefined) setInstructions(changes.instructions);
      if (changes.voice) setVoice(changes.voice);
      if (changes.model) setModel(changes.model);
    },
  };
}

export const areSameSettings = (one: CallSettings, other: CallSettings): boolean =>
  one.instructions === other.instructions && one.voice === other.voice && one.model === other.model;
