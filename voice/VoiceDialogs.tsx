import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';

const DictationDialog = lazyDialog(() => import('./DictationDialog'));
const RealtimeVoiceModal = lazyDialog(() => import('./realtime/RealtimeVoiceModal'));

export type VoiceDialogName = 'dictation' | 'realtime';

interface VoiceDialogsProps {
  open: VoiceDialogName | undefined;
  onClose: () => void;
  /** Takes what was dictated. */
  onText: (text: string) => void;
}

/** What a composer's voice buttons open. Stands outside of the composer, which hides its tools while it is busy. */
export function VoiceDialogs({ open, onClose, onText }: VoiceDialogsProps) {
  return (
    <>
      <DictationDialog isOpen={open === 'dictation'} onClose={onClose} onText={onText} />
      <RealtimeVoiceModal isOpen={open === 'realtime'} onClose={onClose} />
    </>
  );
}
