import { Suspense, useState } from 'react';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';

const DictationDialog = lazyOverlay(() =>
  import('./DictationDialog').then((module) => ({ default: module.DictationDialog })),
);
const RealtimeVoiceModal = lazyOverlay(() =>
  import('./realtime/RealtimeVoiceModal').then((module) => ({ default: module.RealtimeVoiceModal })),
);

export type VoiceDialogName = 'dictation' | 'realtime';

interface VoiceDialogsProps {
  open: VoiceDialogName | undefined;
  onClose: () => void;
  /** Takes what was dictated. */
  onText: (text: string) => void;
}

/** What a composer's voice buttons open. Stands outside of the composer, which hides its tools while it is busy. */
export function VoiceDialogs({ open, onClose, onText }: VoiceDialogsProps) {
  const [opened, setOpened] = useState<VoiceDialogName[]>([]);
  if (open && !opened.includes(open)) setOpened([...opened, open]);

  return (
    <Suspense>
      {opened.includes('dictation') && (
        <DictationDialog isOpen={open === 'dictation'} onClose={onClose} onText={onText} />
      )}
      {opened.includes('realtime') && <RealtimeVoiceModal isOpen={open === 'realtime'} onClose={onClose} />}
    </Suspense>
  );
}
