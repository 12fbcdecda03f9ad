/*
 * Shows the assigned prompt on a button, and loads the dialog's code separately from the button's.
 */
import { useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import { PromptButton } from './PromptButton';
import { buttonTextOf } from './promptRules';
import { loadPrompts, promptStore } from './promptStore';
import type { PromptPickerProps } from './types';

const PromptDialog = lazyDialog(() => import('./PromptDialog'));

/** The button that shows the prompt of a chat or folder, and opens the list of saved prompts. */
export function PromptPicker(props: PromptPickerProps) {
  const { t, currentLang } = useLanguage();
  const [isOpen, setIsOpen] = useState(false);
  const saved = promptStore(({ prompts }) => prompts.find(({ id }) => id === props.promptId));
  // The entry in the loaded list wins. Until the list contains the prompt, the one passed by the
  // parent provides the label.
  const prompt = saved ?? props.prompt;
  const label = prompt ? buttonTextOf(prompt, currentLang) : t('chat:promt');

  const open = () => {
    // Not awaited, so the dialog opens at once, and the list is requested again at each opening.
    loadPrompts();
    setIsOpen(true);
  };

  return (
    <>
      <PromptButton label={label} isChosen={prompt !== null} onClick={open} />
      <PromptDialog {...props} isOpen={isOpen} onClose={() => setIsOpen(false)} />
    </>
  );
}
