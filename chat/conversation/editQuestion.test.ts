// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest';
import { attachFiles, readAttachments, setAttachmentsIfNone } from '~/attachments/attachments';
import { type Photo, photoAt } from '~/attachments/keptFiles';
import { sleep } from '~/foundation/format/sleep';
import { errorResponse, fakeService } from '~/foundation/http/testing/fakeService';
import { browserTabId } from '~/foundation/shell/browserTabs';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { clearComposer, readDraft, writeDraft } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { updateMessage } from '../chatStore';
import { writeEntry } from '../drafts/draftEntries';
import { currentChat } from '../openedChat';
import { restoreQuestions } from '../questions/questionsUnderWay';
import { closePage, openPage, settle, visitChat } from '../testing/pageFixture';
// This import makes a page wait, after a reload, for the answers to questions that were sent before the reload.
import '../sending/restoredQuestions';
import type { ServerMessage } from '../types';
import { markOrDeleteMessage } from './deleteMessages';
import { cancelEdit, composerKeyOf, editQuestion, resumeEdit } from './editQuestion';
import { sendMessage } from './sendMessage';

// Checks edits of a question on a phone, where the composer shows the draft of the edit instead of
// the draft of the next question. The tests open an edit, then send, cancel or interrupt it, and
// compare what the composer shows with what was sent to the service. Both drafts live side by side
// under different keys, and composerKeyOf decides which one is visible. So the key has to be read
// again after steps that open, send or close an edit.
afterEach(() => {
  closePage();
  // Removes the fake user agent, which would otherwise make later tests run as on a phone, too.
  vi.restoreAllMocks();
});

/**
 * Within this file, this name hides the global document of the browser.
 */
const document = { fileId: '1', text: 'Words', textId: 'words', name: 'a', format: 'TXT' };
const photos = (count: number) =>
  Array.from({ length: count }, (_, index) => photoAt(`https://files.example/${index}`));

// Each row gives the photos that the question already has, what the edit adds, and the text key of
// the expected toast. Old and new photos count together: in the second row, 9 + 2 = 11 is over the
// limit.
test.each([
  ['a document', 'a question about a photo', 1, { document }, 'cannot_upload_document_with_images'],
  ['more photos than fit', 'a question about nine photos', 9, { pictures: photos(2) }, 'too_many_files'],
])('adding %s to an edit of %s is refused and changes nothing', async (_, __, count, added, reason) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone');
  const { sent } = fakeService();
  const files = photos(count).map(({ url }) => ({ name: 'cat.png', uploadUrl: url, type: 'IMAGE' }));
  const question: ServerMessage = { id: 1, type: 'user', text: 'Who is this?', files };
  openPage({ chats: [{ id: 5, title: 'Cat', model: 'gpt-5', messages: [question] }] });
  await visitChat(5);
  const { key, messages } = currentChat();
  if (messages[0]) editQuestion(key, messages[0]);
  // With the edit open, this is the key of the edit's draft, not of the chat. It is kept to check
  // later that the edit is still open.
  const composerKey = composerKeyOf(currentChat());
  setAttachmentsIfNone(composerKey, added);
  // The composer clears its text before sending.
  clearComposer(composerKey);
  void sendMessage(key, 'Sum it up');
  await settle();
  expect(toastStore.getState().shown.map(({ title }) => title)).toEqual([reason]);
  expect(composerKeyOf(currentChat())).toBe(composerKey);
  // The text is back although the composer was cleared, because sendEdited writes it to the draft
  // before anything can refuse the edit.
  expect([readDraft(composerKey), readAttachments(composerKey)]).toMatchObject(['Sum it up', added]);
  expect([currentChat().messages.length, sent('DELETE /message'), sent('POST /file/recognize')]).toEqual([1, [], []]);
});

const ANSWERED: ServerMessage[] = [
  { id: 1, type: 'user', text: 'Who?' },
  { id: 2, type: 'assistant', text: 'A cat' },
];

/** Opens an edit on a phone, while the composer contains a draft and a photo for the next question. */
async function beginEdit(answers: Parameters<typeof fakeService>[0]) {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone');
  const service = fakeService(answers);
  openPage({ chats: [{ id: 5, title: 'Cat', model: 'gpt-5', messages: ANSWERED }] });
  await visitChat(5);
  const { key, messages } = currentChat();
  // The first photo belongs to the next question. The second is for the edit, and the tests that
  // need it attach it themselves.
  const [next, own] = photos(2) as [Photo, Photo];
  // Written under the key of the chat before the edit opens, so that the edit has a draft to hide.
  writeDraft(key, 'And');
  setAttachmentsIfNone(key, { pictures: [next] });
  // Going through all messages is enough to open the question, because editQuestion ignores
  // answers.
  const edit = () => {
    for (const message of currentChat().messages) editQuestion(key, message);
  };
  edit();
  // The question was read before the edit opened, so this object carries no marks.
  return { ...service, key, question: messages[0] as ChatMessage, next, own, edit };
}

/** Returns the draft and the pictures that the composer shows. */
function inComposer() {
  // The key is worked out at each call: the edit's while it is open, and the chat's while the chat
  // is busy or has no edit.
  const key = composerKeyOf(currentChat());
  return [readDraft(key), ...readAttachments(key).pictures];
}

/** Sends a text in the same way as the composer, which clears its text first. */
function send(text: string): void {
  clearComposer(composerKeyOf(currentChat()));
  void sendMessage(currentChat().key, text);
}

// The functions get the key and the question, and ignore what they don't need. The number says how
// often a photo is sent for recognition.
test.each([
  ['sent', () => send('Who is this?'), 1],
  ['cancelled', cancelEdit, 0],
  ['closed with the delete button', markOrDeleteMessage, 0],
])('the draft of the next question is not part of an edit, and returns when the edit is %s', async (_, end, times) => {
  const { requests, key, question, next, own } = await beginEdit({ 'POST /file/recognize': { text: 'A dog' } });
  // The edit starts with the text of the question and without the photo of the next one.
  expect(inComposer()).toEqual(['Who?']);
  setAttachmentsIfNone(composerKeyOf(currentChat()), { pictures: [own] });
  end(key, question);
  await settle(1000);
  expect(inComposer()).toEqual(['And', next]);
  const asked = requests.filter(({ call }) => call === 'POST /file/recognize');
  // A sent edit gives one request with its own photo alone. For 0 the expected list is empty, so
  // closing an edit sends nothing.
  expect(asked.map(({ form }) => form?.getAll('imageUrls'))).toEqual(Array(times).fill([own.url]));
});

// The draft of the edit is either untouched or changed. Neither may be taken for the dictated
// text.
test.each(['Who?', 'Who or what'])(
  'a dictated text is sent as a new question while the edit "%s" is open, and deletes nothing',
  async (edited) => {
    const { sent, key, own } = await beginEdit({ 'POST /message': { answer: 'An owl', chatModel: 'gpt-5' } });
    const composerKey = composerKeyOf(currentChat());
    writeDraft(composerKey, edited);
    setAttachmentsIfNone(composerKey, { pictures: [own] });
    // Unlike in send, the draft isn't cleared first. The text of the edit is still in its field,
    // so this text comes from elsewhere.
    void sendMessage(key, 'Who is this?');
    await settle(1000);
    expect(currentChat().messages.map(({ text }) => text)).toEqual(['Who?', 'A cat', 'Who is this?', 'An owl']);
    expect([sent('DELETE /message/'), ...inComposer()]).toEqual([[], edited, own]);
    cancelEdit(key);
    // The empty object matches whatever photo is there, so this compares the draft and the number
    // of photos.
    expect(inComposer()).toMatchObject(['And', {}]);
  },
);

test.each([
  ['opens again', 7, [], [], 'Who or what'],
  ['opens again if the page had lost an answer before the reload', 8, ['Who?'], [], 'Who or what'],
  ['stays closed if the user has asked another question since, which the edit would delete', 9, [], ['And this?'], ''],
])('on phones, an edit that a reload has interrupted %s', async (_, id, left, questions, text) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone');
  fakeService({ 'POST /message': { answer: 'An owl' } });
  // Each row has its own message ids, for example 71 and 72 for 7. Drafts are named after these
  // ids, and resumeEdit leaves a draft alone that is already in memory, so shared ids could let
  // one row affect the next.
  const messages = ANSWERED.map((message) => ({ ...message, id: message.id + 10 * id }));
  openPage({ chats: [{ id: 5, title: 'Cat', model: 'gpt-5', messages }] });
  await visitChat(5);
  // Goes straight to the stored entries and not through writeDraft, so that the draft is missing
  // in memory, as after a reload. resumeEdit also needs editedIn to be the id of this chat.
  writeEntry({ windowId: browserTabId(), name: `edit ${1 + 10 * id}`, draft: { text: 'Who or what', editedIn: 5 } });
  // The lost question has the same text as the stored one and can be matched to it. It must still
  // not count as a new question, which would keep the edit closed.
  restoreQuestions(
    currentChat().key,
    left.map((question) => ({ id: 'lost', state: 'lost', text: question, after: 10 * id })),
  );
  // Asked after the entry was saved, so resumeEdit finds a message that is newer than the edit and
  // doesn't open it.
  for (const question of questions) send(question);
  await settle(1000);
  await resumeEdit(currentChat().key);
  expect(inComposer()).toEqual([text]);
});

test.each([
  ['keeps the next question in the composer, and finds the edit when they open it again', ' so'],
  ['sees the edit again if they have typed nothing since', ''],
])('a user whose edit could not be sent %s', async (_, typed) => {
  const { key, next, own, edit } = await beginEdit({
    'DELETE /message/': () => sleep(3000).then(() => errorResponse(500)),
  });
  setAttachmentsIfNone(composerKeyOf(currentChat()), { pictures: [own] });
  send('Who is this?');
  await settle();
  // While the edit is being sent, the chat is busy, and composerKeyOf falls back to the draft of
  // the next question.
  expect(inComposer()).toEqual(['And', next]);
  writeDraft(key, `And${typed}`);
  // Passes the 3 seconds after which the deletion fails.
  await settle(10_000);
  expect(toastStore.getState().shown).toHaveLength(1);
  // A changed draft, "And so", means that the next question has begun, so the edit is closed. With
  // "And" unchanged, the edit stays open, and its text and photo return.
  expect(inComposer()).toEqual(typed ? ['And so', next] : ['Who is this?', own]);
  edit();
  // The draft of the edit has survived in both cases, also where the edit was closed.
  expect(inComposer()).toEqual(['Who is this?', own]);
});

test('a document stays with its edit if the id of the edited question becomes known during the upload', async () => {
  const { key, question, edit } = await beginEdit({
    'GET /message/chat/5': ANSWERED,
    'POST /file/parse-file-formdata': () => sleep(3000).then(() => ({ text: 'Words', fileId: '1' })),
  });
  // Makes the question look as if it was asked on this page, so that its id on the service isn't known yet.
  updateMessage(key, question.id, { messageId: undefined, after: 0 });
  // Opens the edit again, now under a draft key without the id of the service. This also starts
  // loading the missing id.
  edit();
  const before = composerKeyOf(currentChat());
  void attachFiles(before, [new File(['Words'], 'report.txt')]);
  await settle(1000);
  // The id has arrived while the upload, which takes 3 seconds, is still running, so the draft has
  // moved to a new key.
  expect(composerKeyOf(currentChat())).not.toBe(before);
  expect(readAttachments(composerKeyOf(currentChat())).uploading?.name).toBe('report');
  await settle(10_000);
  // The upload began under the old key, but its result must reach the draft under the new one.
  expect(readAttachments(composerKeyOf(currentChat())).document?.text).toBe('Words');
});
