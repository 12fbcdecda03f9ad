// The video tab: a conversation of requests for films and their results.
import { useCallback, useEffect, useMemo, useState } from 'react';
import { Link } from 'react-router';
import { AttachButton } from '~/attachments/AttachButton';
import { AttachedFiles } from '~/attachments/AttachedFiles';
import {
  attachDroppedFiles,
  hasAttachments,
  havePhotosJustReturned,
  isAttaching,
  pastePicture,
  useAttachments,
} from '~/attachments/attachments';
import { useFileDrag } from '~/attachments/fileDrag';
import type { ChatTabScreenProps } from '~/chat/chatTab';
import { storageKeys } from '~/foundation/config/storageKeys';
import { useLocalStorageState } from '~/foundation/config/useLocalStorageState';
import { safeImageSource } from '~/foundation/format/safeHref';
import { sessionRefusalStore } from '~/foundation/http/retryAfterSignIn';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import { ChatPlaceholder } from '~/messages/ChatPlaceholder';
import { ChatView } from '~/messages/ChatView';
import type { ComposerProps, MessageActions } from '~/messages/chatViewProps';
import { prefillDraft } from '~/messages/composer/composerDraft';
import type { ChatMessage, MessageKind } from '~/messages/types';
import { ModelSwitcherButton } from '~/models/ModelSwitcherButton';
import { modelsStore } from '~/models/modelsStore';
import { ModelPickerModal } from '~/models/picker/ModelPickerModal';
import { SettingsButton } from '~/settings/SettingsButton';
import { filmModelNameOf } from '../gridEntry';
import { takeVideoHandOver, useHasVideoHandOver, type VideoHandOver } from '../videoHandOver';
import { deleteFilm } from './deleteFilm';
import { FilmWelcome, HideableExample, PictureToAnimate } from './FilmWelcome';
import { keepFilmDraft, setPictureToAnimate, takeFilmInput, usePictureToAnimate } from './filmDraft';
import { messagesOfOrder, orderOfAnswer } from './filmMessages';
import { FILM_DRAFT_KEY, filmOrders, filmStore, isInProgress, markVideoTabOpen } from './filmStore';
import { nextFilmModel, orderFilm, remakeFilm, retryFilmOrder, syncFilmOrders } from './orderFilm';
import { GALLERY_ROUTE, useFilmMenu } from './useFilmMenu';
import styles from './VideoScreen.module.css';

/**
 * The dialog's code is loaded by a dynamic import, and the settings button below renders it only
 * while it is open.
 */
const FilmSettingsDialog = lazyDialog(() => import('./FilmSettingsDialog'));

/**
 * An error wins over a film: a message with both is 'error-video'. A message with neither, or with
 * an empty `videoUrl`, is 'text'.
 */
const kindOf = ({ error, videoUrl }: ChatMessage): MessageKind => {
  if (error) return 'error-video';
  return videoUrl ? 'video' : 'text';
};

function submit(text: string): void {
  // An empty text can still be an order, since the draft may hold photos. It is dropped only if
  // `havePhotosJustReturned` says so; with a text, that check isn't even made. `takeFilmInput`
  // runs before `orderFilm` is called, and nobody waits for the order to finish.
  if (text || !havePhotosJustReturned()) void orderFilm(takeFilmInput(text));
}

/**
 * Defined outside the component, so the object stays the same on every render. Both handlers look
 * up the order that belongs to the message and do nothing if there is none.
 */
const actions: MessageActions = {
  onDeleteMedia(message) {
    const ordered = orderOfAnswer(message);
    if (ordered) deleteFilm(ordered);
  },
  onMediaButton(message) {
    const ordered = orderOfAnswer(message);
    // An order that has a film is made anew; one without a film is tried again.
    if (ordered) void (ordered.film ? remakeFilm(ordered) : retryFilmOrder(ordered));
  },
};

/**
 * Orders a film at once if the studio has handed over a photo, because the user has pressed "send" there. A picture or
 * text from the page's URL waits in the composer until the user sends it.
 */
async function carryOutHandOver(): Promise<void> {
  // Without a hand-over, the empty object leaves every field undefined and the prompt empty, so
  // none of the branches below runs.
  const { photo, address, model, prompt = '' }: VideoHandOver = (await takeVideoHandOver()) ?? {};
  // Set before the branches, so that the model also applies to a picture or text that still waits
  // in the composer.
  if (model) filmStore.setState({ model });
  // Only one branch runs: a photo goes before an address, and an address before a lone prompt.
  // With an address and the prompt "waves", both go to `setPictureToAnimate` and `prefillDraft`
  // isn't called.
  if (photo) void orderFilm({ prompt, photos: [photo], chosenModel: model ?? null });
  else if (address) setPictureToAnimate(address, prompt || undefined);
  else if (prompt) prefillDraft(prompt, FILM_DRAFT_KEY);
}

/**
 * Restores the stored draft before the hand-over, because a picture from the page's URL takes the place of the draft's
 * photos until the user removes the picture.
 */
function useHandOver(): void {
  // Serves only to run the second effect again when its value changes.
  const hasHandOver = useHasVideoHandOver();
  // `void` makes the effect return nothing. React would otherwise take the returned value for a
  // cleanup function.
  useEffect(() => void syncFilmOrders(), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a hand-over can also arrive while the tab is open
  useEffect(() => void keepFilmDraft().then(carryOutHandOver), [hasHandOver]);
}

/**
 * Reads the store at the moment of the click, so it needs no subscription and finds the latest
 * failure. If there is none any more, nothing happens.
 */
const retryDeletion = () => {
  const failed = filmStore.getState().failedDeletion;
  if (failed) deleteFilm(failed.order);
};

function useComposer(modelName: string, onChooseModel: () => void, hasPictureToAnimate: boolean): ComposerProps {
  const { t } = useLanguage();
  const attached = useAttachments(FILM_DRAFT_KEY);
  // A file that is still being attached already counts as a file. The placeholder therefore
  // changes, and the button that adds a picture goes, before the attaching is done.
  const isBusy = isAttaching(attached);
  const hasFiles = hasAttachments(attached) || isBusy;
  const menuActions = useFilmMenu(modelName, onChooseModel);

  // Keeps the same props until a dependency changes. The model's name isn't listed, because it is
  // used only through `menuActions`. While a picture waits to be animated, `attachments` is false
  // and the draft's files aren't shown.
  return useMemo(
    () => ({
      placeholder: t(hasFiles ? 'chat:how_animate_image' : 'chat:message_placeholder_video'),
      onSubmit: submit,
      isBusy,
      focusKey: FILM_DRAFT_KEY,
      draftKey: FILM_DRAFT_KEY,
      hasAttachments: hasFiles,
      attachments: !hasPictureToAnimate && <AttachedFiles draftKey={FILM_DRAFT_KEY} kind="video" />,
      // Pasted, dropped and chosen files all go to the draft under `FILM_DRAFT_KEY`, from which
      // the next order is made.
      onPaste: (event) => pastePicture(FILM_DRAFT_KEY, event, 'video'),
      menuActions,
      tools: <AttachButton draftKey={FILM_DRAFT_KEY} kind="video" />,
    }),
    [t, isBusy, hasFiles, hasPictureToAnimate, menuActions],
  );
}

/** Shows the video tab: the user's requests for films, the finished films, and the composer. */
export default function VideoScreen({ onOpenList }: ChatTabScreenProps) {
  const { t } = useLanguage();
  const { user, displayedUsername } = useUserContext();
  const { orders } = filmOrders.store();
  const model = filmStore(nextFilmModel);
  const [isPickerOpen, setIsPickerOpen] = useState(false);
  // One order can give several messages, which `flatMap` joins into a single list in the sequence
  // of the orders.
  const messages = useMemo(() => orders.flatMap(messagesOfOrder), [orders]);
  const { isDragActive, dropZone } = useFileDrag((files) => attachDroppedFiles(FILM_DRAFT_KEY, files, 'video'));
  const openPicker = useCallback(() => setIsPickerOpen(true), []);
  const filmModels = modelsStore(({ lists }) => lists?.video);
  // Gets a new identity when the list of video models changes, so names are worked out again then.
  // Until the lists are there, `filmModels` is undefined.
  const modelNameOf = useCallback((id: string) => filmModelNameOf(id, filmModels), [filmModels]);
  const modelName = modelNameOf(model);
  // If this is undefined, the tab behaves as if no picture were waiting: the draft's files and the
  // welcome are shown.
  const pictureToAnimate = safeImageSource(usePictureToAnimate()?.url);
  const composer = useComposer(modelName, openPicker, pictureToAnimate !== undefined);
  const failedDeletion = filmStore((state) => state.failedDeletion);
  // Goes before a failed deletion as the error shown below. The repeat handler is left out then,
  // because it would retry the deletion and not what was refused.
  const sessionRefusal = sessionRefusalStore(({ refusal }) => refusal);
  // While a film is being made, the part after the films is hidden, unless a picture waits to be
  // animated.
  const isMaking = orders.some(isInProgress);
  const isCleared = filmStore((state) => state.isCleared);
  const [isExampleShown, setIsExampleShown] = useLocalStorageState(storageKeys.IS_EXAMPLE_VIDEO_SHOWN, true);
  // Decides whether an example may be offered at all; `isExampleShown` then chooses its form. With
  // no orders, nothing cleared and no picture, true shows the film and false shows the button that
  // brings it back. With one order, neither appears.
  const canHaveExample = orders.length === 0 && !isCleared && !pictureToAnimate;
  useHandOver();
  useEffect(markVideoTabOpen, []);

  // The drop zone covers the whole screen, picker included. The picker hands over a list, of which
  // the first model is taken; an empty list leaves the model unchanged.
  return (
    <div className={styles.screen} {...dropZone}>
      <ChatView
        messages={messages}
        kindOf={kindOf}
        isLoading={false}
        isReadOnly
        user={user}
        displayedUsername={displayedUsername}
        modelNameOf={modelNameOf}
        panel={{
          modelSwitcher: <ModelSwitcherButton models={model} name={modelName} onOpen={openPicker} />,
          gallery: (
            <Link to={GALLERY_ROUTE} className={styles.gallery}>
              {t('common:gallery')}
            </Link>
          ),
          settings: (
            <SettingsButton label={t('common:video_settings')}>
              {({ isOpen, onClose }) => isOpen && <FilmSettingsDialog onClose={onClose} />}
            </SettingsButton>
          ),
        }}
        placeholder={
          canHaveExample && isExampleShown && <HideableExample model={model} onHide={() => setIsExampleShown(false)} />
        }
        opensAtEnd
        loader={
          (pictureToAnimate || !isMaking) && (
            <NextFilm
              pictureToAnimate={pictureToAnimate}
              canAddPicture={!composer.hasAttachments}
              onShowExample={canHaveExample && isExampleShown === false ? () => setIsExampleShown(true) : undefined}
            />
          )
        }
        error={sessionRefusal ?? failedDeletion?.failure}
        onRepeatRequest={sessionRefusal ? undefined : retryDeletion}
        actions={actions}
        onSubmit={submit}
        composer={composer}
        isDragActive={isDragActive}
        onOpenSidebar={onOpenList}
      />
      <ModelPickerModal
        isOpen={isPickerOpen}
        onClose={() => setIsPickerOpen(false)}
        kind="video"
        selected={[model]}
        onPick={([picked]) => picked && filmStore.setState({ model: picked })}
        title={t('common:selecting_chat_model')}
      />
    </div>
  );
}

interface NextFilmProps {
  /** The address of the picture that the next film begins with. */
  pictureToAnimate?: string;
  /**
   * False as soon as the draft has files or is getting one. It has no effect while
   * `pictureToAnimate` is set, because the welcome isn't shown then.
   */
  canAddPicture: boolean;
  /** Given while the example film is hidden. */
  onShowExample?: () => void;
}

/** Stands after the films, and tells the user what the next film can begin with. */
function NextFilm({ pictureToAnimate, canAddPicture, onShowExample }: NextFilmProps) {
  const { t } = useLanguage();
  return (
    <div className={styles.next}>
      {onShowExample && (
        <button type="button" className={styles.showExample} onClick={onShowExample}>
          {t('chat:example_media')}
        </button>
      )}
      <ChatPlaceholder>
        {pictureToAnimate ? (
          <PictureToAnimate address={pictureToAnimate} />
        ) : (
          <FilmWelcome canAddPicture={canAddPicture} />
        )}
      </ChatPlaceholder>
    </div>
  );
}
