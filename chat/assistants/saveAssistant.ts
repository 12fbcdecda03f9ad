// From the editor to the service, and from there into the list of chats.
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { openChat } from '../chatAddress';
import { keyOfChat } from '../chatKeys';
import { chatStore, findChat, registerChat, updateChat } from '../chatStore';
import { loadShownList } from '../list/loadChats';
import { normalizeChat } from '../normalize';
import { deleteSource, updateAssistant } from './assistantApi';
import { createAssistantOnce, findCreatedAssistant } from './assistantCreation';
import { createEditorLeftCheck } from './editorState';
import type { SourceList } from './sourceList';
import type { Assistant, AssistantFile, AssistantSettings } from './types';

/** By their ids, as they were sent: the service hasn't answered yet. */
const sentAssistants = new Map<number, Assistant>();

/** Opened again while a save is on its way, an assistant is what was sent: the next save would undo it otherwise. */
export function findLatestAssistantVersion(chatKey = ''): Assistant | undefined {
  const stored = findChat(chatKey)?.assistant;
  return stored ? (sentAssistants.get(stored.id) ?? stored) : undefined;
}

/** Resolves with whether the assistant was saved, so that the editor keeps what a refusal left undone. */
export async function saveAssistant(
  settings: AssistantSettings,
  list: SourceList,
  stored?: Assistant,
): Promise<boolean> {
  const { sources, removedIds } = list.store.getState();
  const files = sources.flatMap(({ key, isLoading, id, ...file }): AssistantFile[] => (id ? [{ ...file, id }] : []));
  const request = { ...settings, files: files.map(({ id }) => id) };
  const isLeft = createEditorLeftCheck();
  const known = stored ?? findCreatedAssistant(list);
  const sent = known && { ...known, ...settings, files };
  if (sent) sentAssistants.set(sent.id, sent);
  try {
    const saved = await (stored ? updateAssistant(stored.id, request) : createAssistantOnce(request, list));
    const assistant = { ...saved, files };
    if (stored) updateChat(keyOfChat(saved.chatContextId), { title: saved.name, model: saved.model, assistant });
    else {
      registerAssistantChat(assistant);
      if (!isLeft()) showNew(assistant);
    }
  } catch (failure) {
    toastFailure(failure);
    return false;
  } finally {
    if (sent && sentAssistants.get(sent.id) === sent) sentAssistants.delete(sent.id);
  }
  // Not before: an assistant that could not be saved still answers from them.
  for (const id of removedIds) if (!isInUse(id)) deleteSource(id).catch((failure) => toastFailure(failure));
  list.store.setState((latest) => ({ removedIds: latest.removedIds.filter((id) => !removedIds.includes(id)) }));
  return true;
}

/** The same page has the same id, be it added again or given to several assistants. */
function isInUse(sourceId: number): boolean {
  const chats = [...chatStore.getState().chats.values()];
  return chats.some(({ assistant }) => assistant?.files?.some(({ id }) => id === sourceId));
}

function registerAssistantChat(assistant: Assistant): void {
  const { chatContextId: id, name: title, model } = assistant;
  registerChat({ ...normalizeChat({ id, title, model, assistant }), hasLoadedMessages: true });
}

function showNew({ chatContextId }: Assistant): void {
  openChat({ chatId: chatContextId, filter: 'assistant' });
  loadShownList();
}
