// Talking in place of writing: what a chat window needs of it.
import { type ReactNode, useCallback, useState } from 'react';
import { focusComposer } from '~/messages/composer/composerDraft';
import { type VoiceDialogName, VoiceDialogs } from '~/voice/VoiceDialogs';
import { updateSend } from '../chatStore';

interface Voice {
  /** Stays the same while the chat does. */
  open: (name: VoiceDialogName) => void;
  dialogs: ReactNode;
}

export function useVoice(chatKey: string, onText: (text: string) => void): Voice {
  const [shown, setShown] = useState<VoiceDialogName>();

  const open = useCallback(
    (name: VoiceDialogName) => {
      updateSend(chatKey, { error: null });
      setShown(name);
    },
    [chatKey],
  );

  const take = (text: string) => {
    onText(text);
    focusComposer();
  };

  return { open, dialogs: <VoiceDialogs open={shown} onClose={() => setShown(undefined)} onText={take} /> };
}
