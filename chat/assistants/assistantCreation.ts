// An assistant whose creation was answered into the void is found again instead of being made twice.
import { recoverLostResponse } from '~/foundation/http/lostResponse';
import { getAssistantPage } from '../chatApi';
import { chatStore } from '../chatStore';
import { CHATS_PER_PAGE } from '../list/chatLists';
import { type AssistantRequest, createAssistant, updateAssistant } from './assistantApi';
import type { SourceList } from './sourceList';
import type { Assistant } from './types';

interface Order {
  request: AssistantRequest;
  /** Whatever has been made since has a higher id. */
  newestId: number;
  made?: Assistant;
}

/** The last order of each editor, which has a list of sources of its own. */
const orders = new WeakMap<SourceList, Order>();

export async function createAssistantOnce(request: AssistantRequest, list: SourceList): Promise<Assistant> {
  const earlier = orders.get(list);
  if (earlier) {
    // Without an answer to this, a new one could be the second.
    earlier.made ??= await findMade(earlier);
    // The form may have been changed since.
    if (earlier.made) return updateAssistant(earlier.made.id, request);
  }
  const order: Order = { request, newestId: newestKnownId() };
  orders.set(list, order);
  order.made = await recoverLostResponse(createAssistant(request), () => findMade(order));
  return order.made;
}

/** The editor of a new assistant may stay open once that is made. */
export const findCreatedAssistant = (list: SourceList): Assistant | undefined => orders.get(list)?.made;

/** Where the assistants have not been listed, an old one would pass for new: none does then. */
function newestKnownId(): number {
  const { lists, chats } = chatStore.getState();
  const ids = lists.assistant?.keys.map((key) => chats.get(key)?.assistant?.id ?? 0);
  return ids ? Math.max(0, ...ids) : Number.POSITIVE_INFINITY;
}

/** What the service tells of an assistant as it was told. */
const TOLD = ['name', 'instructions', 'model', 'telegramToken'] as const;

async function findMade({ request, newestId }: Order): Promise<Assistant | undefined> {
  const assistants = await fetchNewestAssistants();
  return assistants.find(
    (assistant) =>
      assistant.id > newestId && TOLD.every((key) => (assistant[key] ?? '').trim() === request[key].trim()),
  );
}

export async function fetchNewestAssistants(): Promise<Assistant[]> {
  const { chats } = await getAssistantPage({ offset: 0, takeCount: CHATS_PER_PAGE });
  return chats.flatMap(({ id, assistant }) => (assistant ? { ...assistant, chatContextId: id } : []));
}
