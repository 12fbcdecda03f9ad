// Talking in place of writing: what a chat window needs of it.
import { type ReactNode, useCallback, useState } from 'react';
import { focusComposer } from '~/messages/composer/composerDraft';
import { type VoiceDialogName, VoiceDialogs } from '~/voice/VoiceDialogs';
import { updateSend } from '../chatStore';
import type { ChatPlace } from '../types';

interface Voice {
  /** Stays the same while the chat does. */
  open: (name: VoiceDialogName) => void;
  dialogs: ReactNode;
}

export function useVoice({ id, folderId }: ChatPlace, onText: (text: string) => void): Voice {
  const [shown, setShown] = useState<VoiceDialogName>();

  const open = useCallback(
    (name: VoiceDialogName) => {
      updateSend({ id, folderId }, { error: null });
      setShown(name);
    },
    [id, folderId],
  );

  const take = (text: string) => {
    onText(text);
    focusComposer();
  };

  return { open, dialogs: <VoiceDialogs open={shown} onClose={() => setShown(undefined)} onText={take} /> };
}
