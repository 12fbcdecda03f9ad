// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest';
import { fakeService } from '~/foundation/http/fakeService';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { clearComposer, readDraft } from '~/messages/composer/composerDraft';
import { readAttachments, returnAttachments } from '../attachments/attachments';
import { currentChat } from '../openedChat';
import { closePage, openPage, visitChat } from '../pageFixture';
import { sendMessage } from '../sending/sendMessage';
import type { ServerMessage } from '../types';
import { composerKeyOf, editQuestion } from './editQuestion';

afterEach(() => {
  closePage();
  vi.restoreAllMocks();
});

test('a document for the edit of a question about a photo is refused, and all stays as it was', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone');
  const { sent } = fakeService();
  const photo = { name: 'cat.png', uploadUrl: 'https://files.example/cat.png', type: 'IMAGE' };
  const question: ServerMessage = { id: 1, type: 'user', text: 'Who is this?', files: [photo] };
  openPage({ chats: [{ id: 5, title: 'Cat', model: 'gpt-5', messages: [question] }] });
  await visitChat(5);
  const { key, messages } = currentChat();
  if (messages[0]) editQuestion(key, messages[0]);
  const document = { fileId: '1', text: 'Words', textId: 'words', name: 'a', format: 'TXT' };
  returnAttachments(key, { document });
  // The composer lets go of the words first.
  clearComposer(composerKeyOf(currentChat()));
  await sendMessage(key, 'Sum it up');
  expect(toastStore.getState().shown.map(({ title }) => title)).toEqual(['cannot_upload_document_with_images']);
  expect([readDraft(composerKeyOf(currentChat())), readAttachments(key).document]).toEqual(['Sum it up', document]);
  expect([currentChat().messages.length, sent('DELETE /message'), sent('POST /file/recognize')]).toEqual([1, [], []]);
});
