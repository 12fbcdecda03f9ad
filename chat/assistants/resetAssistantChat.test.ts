// @vitest-environment jsdom
import { afterEach, expect, test } from 'vitest';
import { fakeService } from '~/foundation/http/fakeService';
import { currentChat } from '../openedChat';
import { closePage, openPage, settle, visitChat } from '../pageFixture';
import { sendMessage } from '../sending/sendMessage';
import { resetAssistantChat } from './resetAssistantChat';

afterEach(closePage);

test('an assistant that answers is not interrupted; afterwards its cleared chat takes a new question', async () => {
  let finish = (_answer: object) => {};
  const { sent } = fakeService({
    'POST /assistant/reset': { chatContextId: 51 },
    'POST /message': () => new Promise((resolve) => (finish = resolve)),
  });
  const assistant = { chatContextId: 50, id: 4, name: 'Ann', model: 'gpt-4o' };
  openPage({
    chats: [{ id: 50, title: 'Ann', model: 'gpt-4o', assistant, messages: [{ id: 1, type: 'user', text: 'Hi' }] }],
  });
  await visitChat(50);
  sendMessage(currentChat(), 'Hello');
  await settle();
  await resetAssistantChat(50);
  expect(sent('POST /assistant/reset')).toEqual([]);

  finish({ answer: 'Good day', chatModel: 'gpt-4o' });
  await settle();
  await resetAssistantChat(50);
  expect(currentChat()).toMatchObject({ id: 51, messages: [], isSaving: false, send: { isAwaitingAnswer: false } });
  expect(window.location.search).toContain('chat_id=51');
});
