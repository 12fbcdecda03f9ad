// Returns the dialogs for dictation and realtime calls, and the function that opens them.
import { type ReactNode, useState } from 'react';
import { focusComposer } from '~/messages/composer/composerDraft';
import { type VoiceDialogName, VoiceDialogs } from '~/voice/VoiceDialogs';

interface Voice {
  /** Stays the same function, so that the composer isn't rendered again. */
  open: (name: VoiceDialogName) => void;
  dialogs: ReactNode;
}

/** Returns the dialogs for dictation and realtime calls, and the function that opens them. */
export function useVoice(onText: (text: string) => void): Voice {
  const [shown, open] = useState<VoiceDialogName>();

  const take = (text: string) => {
    onText(text);
    focusComposer();
  };

  return { open, dialogs: <VoiceDialogs open={shown} onClose={() => open(undefined)} onText={take} /> };
}
