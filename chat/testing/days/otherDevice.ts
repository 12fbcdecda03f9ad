// Simulates that the same user works on another device while this one isn't used. The simulated service receives the
// same requests from there as from this page.

import type { DayService } from './dayService';
import { namesInStoredMessage } from './questions';
import type { Random } from './random';

interface OtherDeviceOptions {
  service: DayService;
  chance: Random;
  writeQuestion: () => string;
  /** Returns whether this device has no open question in the chat. */
  isFree: (chatId: number) => boolean;
  note: (text: string) => void;
}

export function createOtherDevice({ service, chance, writeQuestion, isFree, note }: OtherDeviceOptions) {
  // Counts down, so this device's requests get the ids -1, -2 and so on, which can't equal a
  // positive id.
  let lastId = 0;

  // Drops whatever the service replies, whole or in pieces. The actions read the outcome from
  // `service.chats` the next time they run.
  function tell(call: string, body: object): void {
    lastId -= 1;
    const reply = () => {};
    service.serve({ id: lastId, call, body, reply, replyInPieces: () => ({ push: reply, end: reply }) });
  }

  type OtherChat = NonNullable<ReturnType<typeof service.chats.get>>;

  function ask({ id: chatId }: OtherChat): void {
    const text = writeQuestion();
    note(`other device: asks ${JSON.stringify(text)} in chat ${chatId}`);
    tell('POST /message', { chatId, text });
  }

  // Deletes the messages from place `first` up to, but not including, `last`, or to the end of the
  // chat without `last`.
  function remove({ id: chatId, messages }: OtherChat, first: number, last?: number): void {
    const removed = messages.slice(first, last);
    note(
      `other device: deletes ${removed.map(({ text }) => JSON.stringify(text.slice(0, 20))).join()} in chat ${chatId}`,
    );
    // `findFaults` reports a missing name as vanished unless it is in `dropped`, so each deleted
    // name must be entered here.
    for (const name of removed.flatMap(namesInStoredMessage)) service.dropped.add(name);
    tell('DELETE /message/', { chatId, messageIds: removed.map(({ id }) => id) });
  }

  const actions = {
    ask,
    // Deletes from a random question to the end, then asks a new one. With user, assistant, user,
    // assistant, `questions` is [0, 2], and picking 2 deletes places 2 and 3.
    edit(chat: OtherChat) {
      const questions = chat.messages.flatMap(({ type }, place) => (type === 'user' ? place : []));
      if (questions.length === 0) return;
      remove(chat, chance.pick(questions));
      ask(chat);
    },
    // Deletes the first question, together with the next message if that is an answer.
    delete(chat: OtherChat) {
      const place = chat.messages.findIndex(({ type }) => type === 'user');
      if (place >= 0) remove(chat, place, place + (chat.messages[place + 1]?.type === 'assistant' ? 2 : 1));
    },
    deleteChat(chat: OtherChat) {
      // Enters the names of all the chat's messages in `dropped` before the chat itself goes.
      remove(chat, 0);
      note(`other device: deletes chat ${chat.id}`);
      tell('DELETE /message/context', { chatId: [chat.id] });
    },
    // Toggles: a chat in a folder leaves it, and one without a folder goes to folder 1.
    move({ id: chatId, folderId, assistant }: OtherChat) {
      if (assistant) return;
      if (service.folders.length === 0) service.folders.push({ id: 1, name: 'Work' });
      note(`other device: moves chat ${chatId}`);
      tell('POST /message/change-context-model', { chatId, folderId: folderId ? null : 1 });
    },
  };

  return {
    // Does nothing if no chat is free. The weights add up to 13, so a draw of 0.5 leaves 6.5, then
    // 0.5 after `ask`, and falls below 0 at `edit`. The action is drawn before the chat, and
    // swapping the two would change what a seed leads to.
    act(): void {
      const free = [...service.chats.values()].filter(({ id }) => isFree(id));
      if (free.length > 0)
        actions[chance.oneOf({ ask: 6, edit: 2, delete: 2, deleteChat: 1, move: 2 })](chance.pick(free));
    },
  };
}
