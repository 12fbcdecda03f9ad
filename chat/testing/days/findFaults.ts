// Checks what must be true at the end of a simulated day, when nothing is under way any more.

import type { Attachments } from '~/attachments/attachments';
import type { ChatMessage } from '~/messages/types';
import type { Chat } from '../../types';
import type { Page } from './browser';
import type { DayService, Order } from './dayService';
import { isForSeveralModels, namesInFiles, namesInStoredMessage, namesInText } from './questions';

export const namesInAttachments = ({ pictures, document }: Attachments): string[] =>
  namesInFiles(document ? [...pictures, document] : pictures);

export const namesInMessage = (page: Page, { text, images = [], files }: ChatMessage): string[] => [
  ...namesInStoredMessage({ text, files }),
  ...namesInFiles(images.map(page.photoAt)),
];

/**
 * Returns the faults of a page. For a page that has opened every chat, `asked` contains the names of all questions and
 * files. Each of them must still be on that page, unless the user has deleted or replaced it.
 */
export function findFaults(page: Page, service: DayService, asked?: Iterable<string>): string[] {
  const chats = [...page.chatStore.getState().chats.values()];
  const inComposers = new Set([
    ...Object.values(page.draftStore.getState().texts).flatMap(namesInText),
    ...Object.values(page.attachmentStore.getState()).flatMap(namesInAttachments),
  ]);
  const places = new Set([
    ...inComposers,
    ...findEdits(page, service),
    ...chats.flatMap(({ messages }) => messages.flatMap((message) => namesInMessage(page, message))),
  ]);
  const isWanted = (name: string) => !service.dropped.has(name);
  return [
    ...[...(asked ?? [])].filter((name) => isWanted(name) && !places.has(name)).map((name) => `${name} has vanished`),
    ...service.orders
      .filter(
        (order) =>
          order.state === 'whole' && !order.isGivenUp && !isForSeveralModels(order.words) && !service.isTwin(order),
      )
      .filter(({ names }) => names.some(isWanted))
      .filter(({ names }) => names.some((name) => inComposers.has(name)))
      .map(({ id, names }) => `${names} waits in a composer and has answer ${id}`),
    ...chats.flatMap((chat) =>
      findFaultsOf(chat, page, service, asked !== undefined).map((fault) => `${fault} in chat ${chat.id}`),
    ),
  ];
}

/**
 * Returns the names of questions, such as Q7, in the texts of unsent edits. Such a text isn't lost: it returns when the
 * user edits the message again.
 */
function findEdits(page: Page, { chats }: DayService): string[] {
  const ids = new Set([...chats.values()].flatMap(({ messages }) => messages.map(({ id }) => `edit ${id}`)));
  return page.readEntries().flatMap(({ name, draft }) => (ids.has(name) ? namesInText(draft.text ?? '') : []));
}

function findFaultsOf(chat: Chat, page: Page, service: DayService, isLoadedAnew: boolean): string[] {
  const { id, messages, hasLoadedMessages, isLoadingMessages, isDeletingMessages } = chat;
  const faults = [
    ...(page.isBusy(chat) ? ['an answer is awaited for ever'] : []),
    ...(isLoadingMessages ? ['messages are loaded for ever'] : []),
    ...(isDeletingMessages ? ['messages are deleted for ever'] : []),
  ];
  const stored = service.chats.get(id)?.messages;
  if (!stored || !hasLoadedMessages) return faults;

  const labelOf = (text: string, names: string[]) => /^Answer \d+/.exec(text)?.[0] ?? names.join();
  const shownLabels = messages.map((message) => labelOf(message.text, namesInMessage(page, message)));
  const storedLabels = stored.map((message) => labelOf(message.text, namesInStoredMessage(message)));
  const count = (labels: string[], label: string) => labels.filter((other) => other === label).length;
  // `unheard` contains the answers that may be missing on the page: one of the two answers to a question that the
  // network has delivered twice, answers that the user has given up to get another one, and answers to questions that
  // the user has deleted or replaced.
  const unheard = service.orders.filter(
    (order) => service.isTwin(order) || order.isGivenUp || order.names.every((name) => service.dropped.has(name)),
  );
  // A question can have two answers, because the user has asked for another one, or because the network has delivered
  // the question twice. The page may show the second answer in the place of another question's answer until the chat is
  // loaded again. So a missing answer isn't a fault then.
  const isSurplus = (order: Order) =>
    order.chat.id === id && order.state === 'whole' && (order.isGivenUp || service.isTwin(order));
  // While the user edits or deletes messages in a chat, the page doesn't refresh that chat.
  const isInHand = messages.some(({ isEditing, isMarkedToDelete }) => isEditing || isMarkedToDelete);
  const isComplete = isLoadedAnew || !(isInHand || service.orders.some(isSurplus));
  const unheardLabels = unheard.map(({ id: orderId }) => `Answer ${orderId}`);
  for (const answer of new Set(storedLabels.filter((label) => label.startsWith('Answer')))) {
    const times = count(shownLabels, answer);
    if (times === 0 && isComplete && !unheardLabels.includes(answer)) faults.push(`${answer} is not shown`);
    if (times > 1) faults.push(`${answer} stands there ${times} times`);
  }
  // Checks that no answer stands above its question, but only if the service has stored a complete answer to every
  // question, in the order of the questions. Otherwise it can be unclear which answer belongs to which question.
  const orders = service.orders.filter(({ chat: { id: chatId } }) => chatId === id);
  const answered = storedLabels.filter((label) => label.startsWith('Answer')).map((label) => Number(label.slice(7)));
  const isClear =
    orders.every(({ state }) => state === 'whole') &&
    answered.every((orderId, index) => index === 0 || orderId > (answered[index - 1] ?? 0));
  for (const [place, label] of isClear ? shownLabels.entries() : []) {
    const names = label.startsWith('Answer') ? namesInText(messages[place]?.text ?? '') : [];
    const questionPlace = shownLabels.findIndex((other) => names.includes(other));
    if (questionPlace > place && !unheardLabels.includes(label)) faults.push(`${label} stands above its question`);
  }
  // The service stores a question about a photo only together with its answer, perhaps below later questions. So the
  // place of such a question isn't compared.
  const questions = (labels: string[]) =>
    labels.filter((label) => /^Q\d+(,D\d+)?$/.test(label) && isSingle(label)).join(' ');
  const isSingle = (label: string) => count(shownLabels, label) === 1 && count(storedLabels, label) === 1;
  if (questions(shownLabels) !== questions(storedLabels)) faults.push('the questions stand in another order');
  return faults;
}
