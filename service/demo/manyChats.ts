// Fills an account with many chats and messages for tests. Their texts are about different subjects.
import { writeAnswer } from '../answer/answers';
import { findCategory } from '../chat/categories';
import { addChat, addMessage } from '../chat/chatBook';
import type { Account } from '../state';

const SUBJECTS = [
  'a python script',
  'a table',
  'a formula',
  'a trip',
  'an sql query',
  'a letter',
  'a recipe',
  'typescript',
];

/** Adds `count` chats with this number of messages each, and returns the ids of the chats. */
export function fillWithChats({ chatBook, user }: Account, count: number, messages: number): number[] {
  const model = user.currentChatModelWeb;
  const answers = SUBJECTS.map((subject, turn) => writeAnswer({ text: `Show me ${subject}`, model, turn: turn + 1 }));
  return Array.from({ length: count }, (_, chatIndex) => {
    const subject = SUBJECTS[chatIndex % SUBJECTS.length] ?? '';
    const title = `Chat ${chatIndex + 1}: ${subject}`;
    const chat = addChat(chatBook, { title, model, category: findCategory(subject) });
    for (let index = 0; index < messages; index += 1) {
      const turn = Math.floor(index / 2) + chatIndex;
      const asked = SUBJECTS[turn % SUBJECTS.length];
      if (index % 2 === 0) addMessage(chat, { type: 'user', text: `Question ${index / 2 + 1}: show me ${asked}` });
      else addMessage(chat, { type: 'assistant', text: answers[turn % answers.length]?.text ?? '' });
    }
    return chat.id;
  });
}
