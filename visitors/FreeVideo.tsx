// The tab that shows visitors an example of each video model. To make a film, they need an account.
import { useMemo, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { VideoExample } from '~/media/video/VideoExample';
import { ChatView } from '~/messages/ChatView';
import { prependToDraft } from '~/messages/composer/composerDraft';
import { ModelSwitcherButton } from '~/models/ModelSwitcherButton';
import { getModelLongName } from '~/models/modelNames';
import { ModelPickerModal } from '~/models/picker/ModelPickerModal';
import { useListedModelTitle } from '~/models/useListedModelTitle';
import { pickFreeModel, useFreeVideoModel } from './freeChatAddress';
import { LockedAttachButton } from './LockedButtons';
import { openSignUpGate } from './signUpGate';
import { useLengthHint } from './useLengthHint';
import { FREE_VIDEO_DRAFT } from './visitorDrafts';

/**
 * Puts the text into the draft under the key that the composer also uses, so the visitor's words
 * are kept while the sign-up gate is open.
 */
function refuse(text: string): void {
  prependToDraft(text, FREE_VIDEO_DRAFT);
  openSignUpGate();
}

/** Shows examples of films. Visitors can't make films here. */
export default function FreeVideo() {
  const { t } = useLanguage();
  // Follows the pick made in the dialog below: `pickFreeModel` writes to the store that this hook
  // reads, so a pick renders this tab again with the new model.
  const model = useFreeVideoModel();
  // Needed only if `getModelLongName` knows no name, but a hook must run on every render, so it
  // can't be called conditionally further down.
  const listedTitle = useListedModelTitle(model, 'video');
  const [isPickerOpen, setIsPickerOpen] = useState(false);
  const costHint = useLengthHint();

  // `refuse` is missing from the dependencies because it is defined outside the component and
  // never changes.
  const composer = useMemo(
    () => ({
      placeholder: t('chat:message_placeholder_video'),
      onSubmit: refuse,
      isBusy: false,
      focusKey: FREE_VIDEO_DRAFT,
      draftKey: FREE_VIDEO_DRAFT,
      tools: <LockedAttachButton />,
      costHint,
    }),
    [t, costHint],
  );

  // The `key` on the example makes React mount a new one for each model, so no state of the
  // previous example carries over. The check of `picked` skips an empty selection, which would
  // otherwise be stored and reported as a model.
  return (
    <>
      <ChatView
        messages={NO_MESSAGES}
        isLoading={false}
        panel={{
          modelSwitcher: (
            <ModelSwitcherButton
              models={model}
              name={getModelLongName(model, 'video') ?? listedTitle}
              onOpen={() => setIsPickerOpen(true)}
            />
          ),
        }}
        placeholder={<VideoExample key={model} model={model} />}
        onSubmit={refuse}
        composer={composer}
      />
      <ModelPickerModal
        isOpen={isPickerOpen}
        onClose={() => setIsPickerOpen(false)}
        kind="video"
        selected={[model]}
        onPick={([picked]) => picked && pickFreeModel(picked)}
        hasPrices={false}
        title={t('common:selecting_chat_model')}
      />
    </>
  );
}

/**
 * One shared array, so that `ChatView` doesn't get a new `messages` value on each render. It may
 * stand below the component because it is read only during rendering, after the whole module has
 * run.
 */
const NO_MESSAGES: never[] = [];
