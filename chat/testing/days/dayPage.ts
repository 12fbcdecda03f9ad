// Runs the code of the chat screens without their components, for tests that simulate a user's day. This file is
// bundled, so that each page that the simulated user opens has its own modules.
import type { UserRecord } from '~/foundation/api/types';
import { AddressWriter, onSearchChange } from '~/foundation/shell/address/address';
import { initializeBrowserTab } from '~/foundation/shell/browserTabs';
import { userStore } from '~/foundation/shell/user';
import { registerComposer } from '~/messages/composer/composerDraft';
import { chatStore } from '../../chatStore';
import { composerKeyOf } from '../../conversation/editQuestion';
import { keepDrafts } from '../../drafts/keepDrafts';
import { currentChat, syncAddressWithChat } from '../../openedChat';
import { keepMultiModelDraft } from '../../panes/modelPanes';
import { loadChats, loadWhatAddressNames, refreshChatsOnReturn } from '../../screen/startUp';

export { attachFiles, attachmentStore, isAttaching, readAttachments, removeDocument } from '~/attachments/attachments';
export { photoAt } from '~/attachments/keptFiles';
export { toastStore } from '~/foundation/ui/toasts/toasts';
export { draftStore, editDraftKeyOf, readDraft, writeDraft } from '~/messages/composer/composerDraft';
export { changeModel } from '../../changes/chatChanges';
export { openChat } from '../../chatAddress';
export { MULTI_MODEL_QUESTION_KEY } from '../../chatKeys';
export { chatStore, findChat, isBusy } from '../../chatStore';
export { markOrDeleteMessage } from '../../conversation/deleteMessages';
export { editQuestion, sendEdited } from '../../conversation/editQuestion';
export { repeatQuestion } from '../../conversation/repeatQuestion';
export { sendMessage, sendWithoutComposer } from '../../conversation/sendMessage';
export { readEntries } from '../../drafts/draftEntries';
export { chooseFilter } from '../../list/loadChats';
export { currentChat } from '../../openedChat';
export { openNewChat } from '../../openNewChat';
export { askModels, closeAllPanes, modelPaneStore, sendOptionsOf } from '../../panes/modelPanes';
export { questionsUnderWayStore } from '../../questions/questionsUnderWay';

export async function beginPage(user: UserRecord): Promise<void> {
  AddressWriter();
  userStore.setState({ user });
  await initializeBrowserTab();
}

/**
 * Simulates the composer on the page. When the user opens another chat, the composer changes to that chat's draft.
 * Returns a function that removes the composer.
 */
function followComposer(): () => void {
  let shownKey: string | undefined;
  let hide = () => {};
  const follow = () => {
    const draftKey = composerKeyOf(currentChat());
    if (draftKey === shownKey) return;
    shownKey = draftKey;
    hide();
    hide = registerComposer({ draftKey, focus: () => {} });
  };
  follow();
  const stops = [chatStore.subscribe(follow), onSearchChange(follow)];
  return () => {
    for (const stop of stops) stop();
    hide();
  };
}

/**
 * Does what happens when the user opens the chat page. Resolves with a function that does what happens when they leave
 * it.
 */
export async function enterChats(): Promise<() => void> {
  keepDrafts();
  keepMultiModelDraft();
  await loadChats();
  const stops = [syncAddressWithChat(), onSearchChange(loadWhatAddressNames), followComposer(), refreshChatsOnReturn()];
  loadWhatAddressNames();
  return () => {
    for (const stop of stops) stop();
  };
}
