import { useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { useBackOnline } from '~/foundation/ui/lateParts/missingParts';
import { useLoadMore } from '~/foundation/ui/screen';
import { CreatePromptDialog } from './CreatePromptDialog';
import { PromptBrowser } from './PromptBrowser';
import { deletePrompt, loadPrompts } from './promptStore';
import type { Prompt, PromptPickerProps } from './types';

/** How many prompts are shown at first. With the tile that creates a prompt, there are 24 tiles. */
const FIRST_PAGE = 23;
const PAGE_STEP = 24;

interface PromptDialogProps extends PromptPickerProps {
  isOpen: boolean;
  onClose: () => void;
}

/** The dialog in which the user chooses the prompt of a chat or folder, and creates and deletes prompts. */
export default function PromptDialog({
  isOpen,
  onClose,
  promptId,
  onPick,
  canCreate,
  canUnassignPrompt,
}: PromptDialogProps) {
  const { t } = useLanguage();
  const [isCreating, setIsCreating] = useState(false);
  const { visibleContentCount, handleLoadMore } = useLoadMore(FIRST_PAGE, PAGE_STEP);

  useBackOnline(loadPrompts, isOpen);

  const pick = (prompt: Prompt | null) => {
    onPick(prompt);
    if (prompt) onClose();
  };

  const remove = async (id: number) => {
    // A deleted prompt must not stay assigned to the chat or folder, because the list doesn't show it any more.
    if ((await deletePrompt(id)) && id === promptId) onPick(null);
  };

  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      size="6xl"
      isSheet
      title={t('chat:assign_promt')}
      body={
        <PromptBrowser
          currentId={promptId}
          visibleCount={visibleContentCount}
          onShowMore={handleLoadMore}
          onPick={pick}
          onDelete={remove}
          onCreate={canCreate ? () => setIsCreating(true) : undefined}
          canUnassignPrompt={canUnassignPrompt}
        />
      }
    >
      <CreatePromptDialog isOpen={isCreating} onClose={() => setIsCreating(false)} onCreated={pick} />
    </AppModal>
  );
}
