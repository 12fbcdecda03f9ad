// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest';
import { fakeService, refuse } from '~/foundation/http/fakeService';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { clearComposer, readDraft } from '~/messages/composer/composerDraft';
import { readAttachments, returnAttachments } from '../attachments/attachments';
import { photoAt } from '../attachments/keptFiles';
import { currentChat } from '../openedChat';
import { closePage, openPage, settle, visitChat } from '../pageFixture';
import { sendMessage } from '../sending/sendMessage';
import type { ServerMessage } from '../types';
import { composerKeyOf, editQuestion } from './editQuestion';

// The faked user agent would otherwise carry over into the next test, since `spyOn` replaces the
// getter on the shared `navigator`.
afterEach(() => {
  closePage();
  vi.restoreAllMocks();
});

const document = { fileId: '1', text: 'Words', textId: 'words', name: 'a', format: 'TXT' };
const photos = (count: number) =>
  Array.from({ length: count }, (_, index) => photoAt(`https://files.example/${index}`));

// `count` is how many photos the edited question already has, and `added` is what is attached
// during the edit. In the second case 9 and 2 make 11 photos, although neither number is refused
// by itself here.
test.each([
  ['a document', 'a question about a photo', 1, { document }, 'cannot_upload_document_with_images'],
  ['more photos than fit', 'a question about nine', 9, { pictures: photos(2) }, 'too_many_files'],
])('%s for an edit of %s is refused, and all stays as it was', async (_, __, count, added, reason) => {
  // On a phone `editQuestion` puts the question's text into the composer, so sending from there
  // sends the edit.
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone');
  const { sent } = fakeService();
  const files = photos(count).map(({ url }) => ({ name: 'cat.png', uploadUrl: url, type: 'IMAGE' }));
  const question: ServerMessage = { id: 1, type: 'user', text: 'Who is this?', files };
  openPage({ chats: [{ id: 5, title: 'Cat', model: 'gpt-5', messages: [question] }] });
  await visitChat(5);
  const { key, messages } = currentChat();
  if (messages[0]) editQuestion(key, messages[0]);
  returnAttachments(key, added);
  // The composer lets go of the words first.
  clearComposer(composerKeyOf(currentChat()));
  void sendMessage(key, 'Sum it up');
  await settle();
  expect(toastStore.getState().shown.map(({ title }) => title)).toEqual([reason]);
  expect([readDraft(composerKeyOf(currentChat())), readAttachments(key)]).toMatchObject(['Sum it up', added]);
  // The refusal has to come before `makeRoomForEdited`, which deletes the old question at the
  // service. One message left and no DELETE request show that this order was kept.
  expect([currentChat().messages.length, sent('DELETE /message'), sent('POST /file/recognize')]).toEqual([1, [], []]);
});

test('photos come back from an edit that fails, beside those that were attached meanwhile', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone');
  // The failed deletion makes `deleteMarkedMessages` return false, so nothing may be sent in place
  // of the question.
  fakeService({ 'DELETE /message/': () => refuse(500) });
  openPage({ chats: [{ id: 5, title: 'Cat', model: 'gpt-5', messages: [{ id: 1, type: 'user', text: 'Who?' }] }] });
  await visitChat(5);
  const { key, messages } = currentChat();
  if (messages[0]) editQuestion(key, messages[0]);
  const [first, second] = photos(2);
  returnAttachments(key, { pictures: first && [first] });
  void sendMessage(key, 'Who is this?');
  // `sendMessage` isn't awaited, so this photo arrives while the edit is still being sent.
  returnAttachments(key, { pictures: second && [second] });
  await settle(10_000);
  // The returned photo comes before the later one, and neither replaces the other.
  expect(readAttachments(key).pictures).toEqual([first, second]);
});
