/*
 * Shows the current models on a button and opens the picker on a click. The button and the picker
 * both read useStudioModels, so no choice has to be passed between them.
 */
import { useState } from 'react';
import { ModelSwitcherButton } from '~/models/ModelSwitcherButton';
import { getShortChatModelName } from '~/models/modelNames';
import { useListedModelTitle } from '~/models/useListedModelTitle';
import { StudioModelPicker } from './StudioModelPicker';
import { useStudioModels } from './useStudioModels';

/** Shows the models for the next pictures or film. A click lets the user choose others. */
export function StudioModelButton() {
  const { kind, models } = useStudioModels();
  const [isOpen, setIsOpen] = useState(false);
  // Only the first model gives the button its name. The default keeps this a string when the list
  // is empty.
  const [model = ''] = models;
  // Kinds other than video, such as 'merge', count as image when the name is looked up.
  const modelKind = kind === 'video' ? 'video' : 'image';
  const title = useListedModelTitle(model, modelKind);
  return (
    <>
      <ModelSwitcherButton
        models={models}
        name={
          models.length > 1
            ? getShortChatModelName('multi-model', 'image')
            : title || getShortChatModelName(model, modelKind) || model
        }
        onOpen={() => setIsOpen(true)}
      />
      <StudioModelPicker isOpen={isOpen} onClose={() => setIsOpen(false)} />
    </>
  );
}
