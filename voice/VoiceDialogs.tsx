import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';

const DictationDialog = lazyDialog(() => import('./DictationDialog'));
const RealtimeVoiceModal = lazyDialog(() => import('./realtime/RealtimeVoiceModal'));

/** 'dictation' sends the user's speech as a text message, 'realtime' is a call with a model. */
export type VoiceDialogName = 'dictation' | 'realtime';

interface VoiceDialogsProps {
  open: VoiceDialogName | undefined;
  onClose: () => void;
  /** Called with the dictated text. */
  onText: (text: string) => void;
}

/**
 * The dialogs that the composer's voice buttons open. They stand outside of the composer, because the composer hides
 * its buttons while it is busy.
 */
export function VoiceDialogs({ open, onClose, onText }: VoiceDialogsProps) {
  return (
    <>
      <DictationDialog isOpen={open === 'dictation'} onClose={onClose} onText={onText} />
      <RealtimeVoiceModal isOpen={open === 'realtime'} onClose={onClose} />
    </>
  );
}
