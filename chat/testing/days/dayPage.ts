// What the screens of the chats do on a page, without anything drawn. It is bundled, so that each page of a day begins
// with modules of its own.
import type { UserRecord } from '~/foundation/api/types';
import { AddressWriter, onSearchChange } from '~/foundation/shell/address/address';
import { userStore } from '~/foundation/shell/user';
import { startWindow } from '~/foundation/shell/windows';
import { showComposer } from '~/messages/composer/composerDraft';
import { chatStore } from '../../chatStore';
import { keepDrafts } from '../../drafts/keepDrafts';
import { composerKeyOf } from '../../editing/editQuestion';
import { showList } from '../../list/loadChats';
import { currentChat, followOpenedChat } from '../../openedChat';
import { keepFirstQuestion } from '../../panes/modelPanes';
import { followOthers, loadChats, loadOpenedChat } from '../../startUp';

export { attachFiles, attachmentStore, isAttaching, readAttachments, removeDocument } from '~/attachments/attachments';
export { photoAt } from '~/attachments/keptFiles';
export { toastStore } from '~/foundation/ui/toasts/toasts';
export { draftStore, editKeyOf, readDraft, writeDraft } from '~/messages/composer/composerDraft';
export { changeModel } from '../../changes/chatChanges';
export { openChat } from '../../chatAddress';
export { FIRST_QUESTION_KEY } from '../../chatKeys';
export { chatStore, findChat, isBusy } from '../../chatStore';
export { readEntries } from '../../drafts/draftEntries';
export { pressDelete } from '../../editing/deleteMessages';
export { editQuestion, sendEdited } from '../../editing/editQuestion';
export { chooseFilter } from '../../list/loadChats';
export { currentChat } from '../../openedChat';
export { openNewChat } from '../../openNewChat';
export { askModels, closeAllPanes, modelPaneStore, sendOptionsOf } from '../../panes/modelPanes';
export { underWayStore } from '../../questions/questionsUnderWay';
export { repeatQuestion } from '../../sending/repeatQuestion';
export { sendMessage, sendOffered } from '../../sending/sendMessage';

export async function beginPage(user: UserRecord): Promise<void> {
  AddressWriter();
  userStore.setState({ user });
  await startWindow();
}

/** The composer on screen is that of the open chat. */
function followComposer(): () => void {
  let shownKey: string | undefined;
  let hide = () => {};
  const follow = () => {
    const draftKey = composerKeyOf(currentChat());
    if (draftKey === shownKey) return;
    shownKey = draftKey;
    hide();
    hide = showComposer({ draftKey, focus: () => {} });
  };
  follow();
  const stops = [chatStore.subscribe(follow), onSearchChange(follow)];
  return () => {
    for (const stop of stops) stop();
    hide();
  };
}

/** Resolves with the way to leave the chats. */
export async function enterChats(): Promise<() => void> {
  keepDrafts();
  keepFirstQuestion();
  await loadChats();
  const stops = [followOpenedChat(), onSearchChange(loadOpenedChat), followComposer(), followOthers()];
  loadOpenedChat();
  void showList();
  return () => {
    for (const stop of stops) stop();
  };
}
