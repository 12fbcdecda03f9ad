// The tab that makes films: a conversation of requests and what came of them.
import { useCallback, useEffect, useMemo, useState } from 'react';
import { AttachButton } from '~/chat/attachments/AttachButton';
import { AttachedFiles } from '~/chat/attachments/AttachedFiles';
import {
  type AttachedPicture,
  dropFiles,
  hasAttachments,
  pastePicture,
  readAttachments,
  returnAttachments,
  takeAttachments,
  useAttachments,
} from '~/chat/attachments/attachments';
import { useFileDrag } from '~/chat/attachments/fileDrag';
import type { ChatTabScreenProps } from '~/chat/chatTab';
import { VIDEO_CHAT_ID } from '~/foundation/config/appConstants';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import { ChatPlaceholder } from '~/messages/ChatPlaceholder';
import { ChatView } from '~/messages/ChatView';
import type { ComposerProps, MessageActions } from '~/messages/chatViewProps';
import { fillComposer, offerDraft } from '~/messages/composer/composerDraft';
import type { ChatMessage, MessageKind } from '~/messages/types';
import { ModelSwitcherButton } from '~/models/ModelSwitcherButton';
import { getModelLongName, getShortChatModelName } from '~/models/modelNames';
import { ModelPickerModal } from '~/models/picker/ModelPickerModal';
import { SettingsButton } from '~/settings/SettingsButton';
import { takeVideoWish, useHasVideoWish } from '../videoHandOver';
import { deleteFilm } from './deleteFilm';
import { FilmWelcome } from './FilmWelcome';
import { messagesOf, orderOfAnswer } from './filmMessages';
import { FILM_DRAFT_KEY, filmStore, isUnfinished, keepPicture, openFilms } from './filmStore';
import { filmModel, orderAgain, orderFilm } from './orderFilm';
import { PictureToAnimate } from './PictureToAnimate';
import { useFilmMenu } from './useFilmMenu';
import styles from './VideoScreen.module.css';

const FilmSettingsDialog = lazyDialog(() => import('./FilmSettingsDialog'));

const kindOf = ({ error, videoUrl }: ChatMessage): MessageKind => {
  if (error) return 'error-video';
  return videoUrl ? 'video' : 'text';
};

const modelNameOf = (model: string) => getShortChatModelName(model, 'video') || model;

/** What a refused order has taken comes back, each thing unless another has taken its place. */
async function order(text: string, pictures: AttachedPicture[], imageUrl: string | null = null): Promise<void> {
  const files = pictures.map(({ file }) => file);
  if (await orderFilm(text, { files, imageUrl: imageUrl ?? undefined })) return;
  fillComposer(text, FILM_DRAFT_KEY);
  if (filmStore.getState().picture) return;
  if (!imageUrl) returnAttachments(FILM_DRAFT_KEY, { pictures, document: null });
  else if (!hasAttachments(readAttachments(FILM_DRAFT_KEY))) filmStore.setState({ picture: imageUrl });
}

function submit(text: string): void {
  const { picture } = filmStore.getState();
  filmStore.setState({ picture: null });
  void order(text, takeAttachments(FILM_DRAFT_KEY).pictures, picture);
}

const actions: MessageActions = {
  onDeleteMedia(message) {
    const ordered = orderOfAnswer(filmStore.getState().orders, message);
    if (ordered) deleteFilm(ordered);
  },
  onMediaButton(message) {
    const ordered = orderOfAnswer(filmStore.getState().orders, message);
    if (ordered) void orderAgain(ordered);
  },
};

/** The studio's photo is sent off, since the user has done that there. A picture that a link names waits for his words. */
function useHandOver(): void {
  const { t } = useLanguage();
  const hasWish = useHasVideoWish();
  useEffect(keepPicture, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a wish may also come while the tab is open
  useEffect(() => {
    const wish = takeVideoWish();
    if (!wish) return;
    const { file, imageUrl, model, prompt = '' } = wish;
    if (model) filmStore.setState({ model });
    if (file) void order(prompt, [{ file, url: URL.createObjectURL(file) }]);
    else if (imageUrl) {
      // A film begins with one picture: the one named last.
      takeAttachments(FILM_DRAFT_KEY);
      filmStore.setState({ picture: imageUrl });
    }
    if (!file) offerDraft(prompt || t('chat:animate_photo'), FILM_DRAFT_KEY);
  }, [hasWish, t]);
}

const retryDeletion = () => {
  const failed = filmStore.getState().failedDeletion;
  if (failed) deleteFilm(failed.order);
};

function useComposer(modelName: string, onChooseModel: () => void): ComposerProps {
  const { t } = useLanguage();
  const attached = useAttachments(FILM_DRAFT_KEY);
  const hasPicture = filmStore(({ picture }) => picture !== null);
  const hasFiles = attached.pictures.length > 0;
  const menuActions = useFilmMenu(modelName, onChooseModel);

  return useMemo(
    () => ({
      placeholder: t(hasFiles || hasPicture ? 'chat:how_animate_image' : 'chat:message_placeholder_video'),
      onSubmit: submit,
      isBusy: false,
      focusKey: FILM_DRAFT_KEY,
      draftKey: FILM_DRAFT_KEY,
      hasAttachments: hasFiles || hasPicture,
      attachments: hasFiles ? <AttachedFiles draftKey={FILM_DRAFT_KEY} kind="video" /> : <PictureToAnimate />,
      onPaste: (event) => pastePicture(FILM_DRAFT_KEY, event, 'video'),
      menuActions,
      tools: <AttachButton draftKey={FILM_DRAFT_KEY} kind="video" />,
    }),
    [t, hasFiles, hasPicture, menuActions],
  );
}

export default function VideoScreen({ onOpenList }: ChatTabScreenProps) {
  const { t } = useLanguage();
  const { user, displayedUsername } = useUserContext();
  const orders = filmStore((state) => state.orders);
  const model = filmStore(filmModel);
  const [isPickerOpen, setIsPickerOpen] = useState(false);
  const messages = useMemo(() => orders.flatMap(messagesOf), [orders]);
  const { isDragActive, dropZone } = useFileDrag((files) => dropFiles(FILM_DRAFT_KEY, files, 'video'));
  const openPicker = useCallback(() => setIsPickerOpen(true), []);
  const modelName = getModelLongName(model, 'video') ?? model;
  const composer = useComposer(modelName, openPicker);
  const failedDeletion = filmStore((state) => state.failedDeletion);
  const isMaking = orders.some(isUnfinished);
  useHandOver();
  useEffect(openFilms, []);

  return (
    <div className={styles.screen} {...dropZone}>
      <ChatView
        chatId={VIDEO_CHAT_ID}
        messages={messages}
        kindOf={kindOf}
        isLoading={false}
        isReadOnly
        user={user}
        displayedUsername={displayedUsername}
        modelNameOf={modelNameOf}
        panel={{
          modelSwitcher: <ModelSwitcherButton models={model} name={modelName} onOpen={openPicker} />,
          settings: (
            <SettingsButton label={t('common:video_settings')}>
              {({ isOpen, onClose }) => isOpen && <FilmSettingsDialog onClose={onClose} />}
            </SettingsButton>
          ),
        }}
        placeholder={<FilmWelcome takesPicture={!composer.hasAttachments} exampleOf={model} />}
        loader={
          orders.length > 0 &&
          !isMaking && (
            <div className={styles.next}>
              <ChatPlaceholder>
                <FilmWelcome takesPicture={!composer.hasAttachments} />
              </ChatPlaceholder>
            </div>
          )
        }
        error={failedDeletion?.failure}
        onRepeatRequest={retryDeletion}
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
