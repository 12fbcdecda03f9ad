// Saves an assistant on the service, and updates the list of chats.
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { createEditorLeftCheck } from '../assistantEditorState';
import type { Assistant, AssistantFile, AssistantSettings } from '../assistantTypes';
import { openChat } from '../chatAddress';
import { getAssistantPage } from '../chatApi';
import { keyOfChat } from '../chatKeys';
import { CHATS_PER_PAGE } from '../chatLists';
import { chatStore, findChat, updateChat } from '../chatStore';
import { registerChat } from '../drafts/registerChat';
import { normalizeChat } from '../normalize';
import { deleteSource, updateAssistant } from './assistantApi';
import { assistantsOf, createAssistantOnce, findCreatedAssistant } from './assistantCreation';
import type { SourceList } from './sourceList';

/** Assistants that are being saved, by id, with the settings that were sent. */
const sentAssistants = new Map<number, Assistant>();

/**
 * Returns the assistant of a chat. If new settings of the assistant are still being saved, the returned assistant
 * already has them, because an editor that opens with the old settings would later overwrite the new ones.
 */
export function findLatestAssistantVersion(chatKey = ''): Assistant | undefined {
  const stored = findChat(chatKey)?.assistant;
  return stored ? (sentAssistants.get(stored.id) ?? stored) : undefined;
}

/**
 * Creates or updates an assistant. Returns false if that fails, so that the editor stays open with the user's input.
 */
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
      if (!isLeft()) openChat({ chatId: assistant.chatContextId, filter: 'assistant' });
    }
  } catch (failure) {
    toastFailure(failure);
    return false;
  } finally {
    if (sent && sentAssistants.get(sent.id) === sent) sentAssistants.delete(sent.id);
  }
  // The sources that the user has removed are deleted only now. If the assistant couldn't be saved, it would still need
  // them.
  if (removedIds.length > 0) void deleteUnusedSources(removedIds);
  list.store.setState((latest) => ({ removedIds: latest.removedIds.filter((id) => !removedIds.includes(id)) }));
  return true;
}

/** Returns all assistants of the user, also those that the page hasn't loaded. */
async function fetchAllAssistants(): Promise<Assistant[]> {
  const all: Assistant[] = [];
  for (let offset = 0; ; offset += CHATS_PER_PAGE) {
    const { chats, hasMoreChats } = await getAssistantPage({ offset, takeCount: CHATS_PER_PAGE });
    all.push(...assistantsOf(chats));
    if (!hasMoreChats || chats.length === 0) return all;
  }
}

/**
 * Deletes those sources on the service that no assistant uses. The service gives a web page the same id each time, even
 * for several assistants. If not all assistants can be loaded, the sources stay on the service.
 */
async function deleteUnusedSources(sourceIds: readonly number[]): Promise<void> {
  const stored = await fetchAllAssistants().catch(() => undefined);
  if (!stored) return;
  const shown = [...chatStore.getState().chats.values()].flatMap(({ assistant }) => assistant ?? []);
  const used = new Set([...stored, ...shown].flatMap(({ files }) => (files ?? []).map(({ id }) => id)));
  for (const id of sourceIds) if (!used.has(id)) deleteSource(id).catch((failure) => toastFailure(failure));
}

function registerAssistantChat(assistant: Assistant): void {
  const { chatContextId: id, name: title, model } = assistant;
  registerChat({ ...normalizeChat({ id, title, model, assistant }), hasLoadedMessages: true });
}
