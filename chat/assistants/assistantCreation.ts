// Creates an assistant only once. If the response to the creation is lost, the new assistant is looked up on the
// service, not created again.
import { recoverLostResponse } from '~/foundation/http/lostResponse';
import type { Assistant } from '../assistantTypes';
import { getAssistantPage } from '../chatApi';
import { CHATS_PER_PAGE } from '../chatLists';
import { chatStore } from '../chatStore';
import type { ServerChat } from '../types';
import { type AssistantRequest, createAssistant, updateAssistant } from './assistantApi';
import type { SourceList } from './sourceList';

interface AssistantCreation {
  request: AssistantRequest;
  /** The highest assistant id before the creation. Assistants that were created since have higher ids. */
  newestId: number;
  made?: Assistant;
}

/** The last attempt of each open editor to create an assistant. The editor is identified by its list of sources. */
const creations = new WeakMap<SourceList, AssistantCreation>();

/**
 * Creates an assistant. If an earlier attempt of the same editor has already created it, updates that assistant
 * instead.
 */
export async function createAssistantOnce(request: AssistantRequest, list: SourceList): Promise<Assistant> {
  const earlier = creations.get(list);
  if (earlier) {
    // If this lookup throws an error, nothing is created, because the assistant may exist already.
    earlier.made ??= await findMade(earlier);
    // The user may have changed the form since the first attempt.
    if (earlier.made) return updateAssistant(earlier.made.id, request);
  }
  const order: AssistantCreation = { request, newestId: newestKnownId() };
  creations.set(list, order);
  order.made = await recoverLostResponse(createAssistant(request), () => findMade(order));
  return order.made;
}

/**
 * Returns the assistant that an editor has already created, if any. `list` is the editor's list of sources, which
 * identifies the editor.
 */
export const findCreatedAssistant = (list: SourceList): Assistant | undefined => creations.get(list)?.made;

/**
 * Returns the highest id of the known assistants. If the assistants were never loaded, returns infinity, so that no old
 * assistant is taken for the new one.
 */
function newestKnownId(): number {
  const { lists, chats } = chatStore.getState();
  const ids = lists.assistant?.keys.map((key) => chats.get(key)?.assistant?.id ?? 0);
  return ids ? Math.max(0, ...ids) : Number.POSITIVE_INFINITY;
}

/** The fields that the service returns as they were sent. They identify the new assistant. */
const IDENTIFYING_FIELDS = ['name', 'instructions', 'model', 'telegramToken'] as const;

async function findMade({ request, newestId }: AssistantCreation): Promise<Assistant | undefined> {
  const assistants = await fetchNewestAssistants();
  return assistants.find(
    (assistant) =>
      assistant.id > newestId &&
      IDENTIFYING_FIELDS.every((key) => (assistant[key] ?? '').trim() === request[key].trim()),
  );
}

/** Returns the first page of the assistants, which begins with the newest one. */
export const fetchNewestAssistants = async (): Promise<Assistant[]> =>
  assistantsOf((await getAssistantPage({ offset: 0, takeCount: CHATS_PER_PAGE })).chats);

/** Returns the assistants of these chats. */
export const assistantsOf = (chats: readonly ServerChat[]): Assistant[] =>
  chats.flatMap(({ id, assistant }) => (assistant ? { ...assistant, chatContextId: id } : []));
