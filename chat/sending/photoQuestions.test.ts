// @vitest-environment jsdom
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest';
import { keepFile } from '~/attachments/keptFiles';
import { sleep } from '~/foundation/format/sleep';
import { errorResponse, fakeConnection, fakeService } from '~/foundation/http/testing/fakeService';
import type { Prompt } from '~/prompts/types';
import { changePrompt, renameChat } from '../changes/chatChanges';
import { repeatQuestion } from '../conversation/repeatQuestion';
import { sendWithoutComposer } from '../conversation/sendMessage';
import { initializeChats } from '../list/receiveChats';
import { currentChat } from '../openedChat';
import { questionsUnderWay } from '../questions/questionsUnderWay';
import { MAX_QUICK_ANSWER_WAIT_MS, OLD_CHAT, openPageWithOldChat, PHOTO_FILE, photo } from '../testing/oldChatFixture';
import { closePage, settle, shownTexts, visitChat } from '../testing/pageFixture';

beforeEach(openPageWithOldChat);
afterEach(closePage);

test('the wait for an answer about photos begins when the photos have arrived', async () => {
  // The recognition never answers, so the question stays open and its entry in `questionsUnderWay`
  // can still be read at the end.
  fakeService({ 'POST /file/recognize': () => new Promise(() => {}), 'GET /message/chat/5': OLD_CHAT.messages });
  fakeConnection.uploadMs = 4 * 60_000;
  // `onTestFinished` also runs after a failed expectation, so the long upload doesn't carry over
  // into the tests that follow.
  onTestFinished(() => void Object.assign(fakeConnection, { uploadMs: 0 }));
  await visitChat(5);
  sendWithoutComposer(currentChat().key, 'Where?', undefined, [keepFile(photo.file)]);
  await settle(fakeConnection.uploadMs);
  // Read exactly when the four minutes of upload are over. The clock then moves on by a second, so
  // a `sentAt` taken at the press of the button or at the time of the check would not match.
  const arrivedAt = Date.now();
  await settle(1000);
  // After a reload, the wait for the answer counts from `sentAt`.
  expect(questionsUnderWay(currentChat().key)).toMatchObject([{ sentAt: arrivedAt }]);
});

test('a chat that was created for a prompt is named after the answer about its first photos', async () => {
  const { sent } = fakeService({ 'POST /message/context': { id: 9 }, 'POST /file/recognize': { text: 'At sea' } });
  await changePrompt(currentChat().key, { id: 4, text: 'Answer in verse' } as Prompt);
  sendWithoutComposer(currentChat().key, 'Where?', undefined, [keepFile(photo.file)]);
  await settle(1000);
  expect([shownTexts(), currentChat().title]).toEqual([['Where?', 'At sea'], 'At sea']);
  // An array in `toMatchObject` must also have the same length: exactly two changes reach the
  // service, first the prompt and then the title. `promtId` is spelled as the request spells it.
  expect(sent('POST /message/change-context-model')).toMatchObject([{ promtId: 4 }, { title: 'At sea' }]);
});

test.each([
  ['is named after the answer of the second try', async () => {}, 'At sea'],
  ['keeps the title that the user has given it', () => renameChat(currentChat().key, 'Holidays'), 'Holidays'],
])('a chat that begins with photos %s', async (_, change, title) => {
  // The test keeps this object and changes it after passing it to `fakeService`, so the same route
  // can refuse the first try and answer the second.
  const answers: Record<string, unknown> = {
    'POST /message/context': { id: 9 },
    'GET /message/chat/9': [],
    'POST /file/recognize': () => errorResponse(403, { message: 'Not now' }),
  };
  fakeService(answers);
  sendWithoutComposer(currentChat().key, 'Where?', undefined, [keepFile(photo.file)]);
  await settle(1000);
  // The user's change falls between the failed try and the repeat, when the chat has no answer to
  // be named after. In the second row, the answer "At sea" must then leave the title "Holidays"
  // alone.
  await change();
  answers['POST /file/recognize'] = { text: 'At sea' };
  repeatQuestion(currentChat().key);
  await settle(1000);
  expect([shownTexts(), currentChat().title]).toEqual([['Where?', 'At sea'], title]);
});

test('photos also arrive over a slow connection', async () => {
  // The answer takes ten minutes, longer than the five that a quick answer gets. While the request
  // is open, `assessCheckResult` applies the slow limit of twenty minutes instead. It also doesn't
  // count the question as absent from the stored messages, because it has pictures.
  const { sent } = fakeService({
    'POST /file/recognize': () => sleep(10 * 60_000).then(() => ({ text: 'At sea' })),
    'GET /message/chat/5': OLD_CHAT.messages,
  });
  await visitChat(5);
  sendWithoutComposer(currentChat().key, 'Where?', undefined, [keepFile(photo.file)]);
  await settle(11 * 60_000);
  expect([shownTexts().at(-1), sent('POST /file/recognize').length]).toEqual(['At sea', 1]);
});

test('photos are not taken for the last ones of a chat whose messages arrive late', async () => {
  // An older question that looks just like the new one: no text, and a photo. If the two were
  // confused, "On land" would pass for the answer to the new photos.
  const stored = [
    { id: 1, type: 'user', text: '', files: [PHOTO_FILE] },
    { id: 2, type: 'assistant', text: 'On land' },
  ];
  // The order matters: the messages requested on opening the chat arrive after 30 seconds, when
  // the new question has been sent but not yet answered. Its own answer follows after 60 seconds.
  const answers: Record<string, unknown> = {
    'GET /message/chat/7': () => sleep(30_000).then(() => stored),
    'POST /file/recognize': () => sleep(60_000).then(() => ({ text: 'At sea' })),
  };
  fakeService(answers);
  initializeChats({ chats: [{ ...OLD_CHAT, id: 7, messages: [] }], folders: [] });
  await visitChat(7);
  sendWithoutComposer(currentChat().key, '', undefined, [keepFile(photo.file)]);
  await settle(1000);
  // Later requests for the messages are answered at once, while the first one is still on its way.
  // The page must cope with both, and show each message once.
  answers['GET /message/chat/7'] = stored;
  await settle(2 * 60_000);
  expect(shownTexts()).toEqual(['', 'On land', '', 'At sea']);
});

// The first row does nothing itself: there, the upload breaks because `isCut` is set and its 60
// seconds run out. The second row fires the browser's `offline` event one second earlier.
test.each([
  ['breaks off', () => {}],
  ['is cancelled because the device is offline', () => void window.dispatchEvent(new Event('offline'))],
])('photos whose upload %s can be sent again at once', async (_, breakOff) => {
  const { sent } = fakeService({
    'POST /file/recognize': { text: 'At sea' },
    'GET /message/chat/5': OLD_CHAT.messages,
  });
  Object.assign(fakeConnection, { uploadMs: 60_000, isCut: true });
  onTestFinished(() => void Object.assign(fakeConnection, { uploadMs: 0, isCut: false }));
  await visitChat(5);
  sendWithoutComposer(currentChat().key, 'Where?', undefined, [keepFile(photo.file)]);
  // One second before the end of the upload, the question must still be waiting without an error.
  // This shows that the error below comes from the break.
  await settle(59_000);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: true, error: null });
  breakOff();
  await settle(1000);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: { statusCode: 500 } });
  Object.assign(fakeConnection, { uploadMs: 0, isCut: false });
  repeatQuestion(currentChat().key);
  await settle(1000);
  // The count is 1 although the photos were sent twice, because the fake service doesn't record an
  // upload that was cut. The one request is the repeat.
  expect([shownTexts(), sent('POST /file/recognize').length]).toEqual([['Hi', 'Hello', 'Where?', 'At sea'], 1]);
});

test('photos that have arrived are found, although the browser had not reported this when the connection broke', async () => {
  const answers: Record<string, unknown> = { 'GET /message/chat/5': OLD_CHAT.messages };
  const { sent } = fakeService(answers);
  Object.assign(fakeConnection, { uploadMs: 1000, isCut: true });
  onTestFinished(() => void Object.assign(fakeConnection, { uploadMs: 0, isCut: false }));
  await visitChat(5);
  sendWithoutComposer(currentChat().key, 'Where?', undefined, [keepFile(photo.file)]);
  await settle(2000);
  // The service shows the question and its answer only now, a second after the connection broke.
  // Since no recognition request is recorded, the answer can reach the page only through the
  // stored messages.
  answers['GET /message/chat/5'] = [
    ...(OLD_CHAT.messages ?? []),
    { id: 3, type: 'user', text: 'Where?', files: [PHOTO_FILE] },
    { id: 4, type: 'assistant', text: 'At sea' },
  ];
  await settle(10_000);
  expect([shownTexts().at(-1), sent('POST /file/recognize')]).toEqual(['At sea', []]);
});

test('a question about photos that was answered during a silent request stays answered when the request ends', async () => {
  const answers: Record<string, unknown> = { 'GET /message/chat/5': OLD_CHAT.messages };
  fakeService(answers);
  // The upload lasts as long as the wait for a quick answer and then breaks. The answer is stored
  // after two seconds, so it can be found long before the request fails.
  Object.assign(fakeConnection, { uploadMs: MAX_QUICK_ANSWER_WAIT_MS, isCut: true });
  onTestFinished(() => void Object.assign(fakeConnection, { uploadMs: 0, isCut: false }));
  await visitChat(5);
  const { key } = currentChat();
  sendWithoutComposer(key, 'Where?', undefined, [keepFile(photo.file)]);
  await settle(2000);
  answers['GET /message/chat/5'] = [
    ...(OLD_CHAT.messages ?? []),
    { id: 3, type: 'user', text: 'Where?', files: [PHOTO_FILE] },
    { id: 4, type: 'assistant', text: 'At sea' },
  ];
  // Together with the two seconds above, this goes two seconds past the break. The late failure
  // must neither open the question again nor replace its answer with an error.
  await settle(MAX_QUICK_ANSWER_WAIT_MS);
  expect([shownTexts().at(-1), questionsUnderWay(key)]).toEqual(['At sea', []]);
});

test('if the connection breaks after a long wait for an answer about photos, the client polls for it, and nobody pays twice', async () => {
  // `fetch` reports a broken connection as a `TypeError`. It comes after six minutes, when the
  // five minutes for a quick answer would be over if they counted from the sending.
  // `watchQuestion` sets `sentAt` anew when the request ends, so ten seconds later most of the
  // wait is still left.
  const answers: Record<string, unknown> = {
    'POST /file/recognize': () => sleep(6 * 60_000).then(() => Promise.reject(new TypeError('gone'))),
    'GET /message/chat/5': OLD_CHAT.messages,
  };
  const { sent } = fakeService(answers);
  await visitChat(5);
  sendWithoutComposer(currentChat().key, 'Where?', undefined, [keepFile(photo.file)]);
  await settle(6 * 60_000 + 10_000);
  repeatQuestion(currentChat().key);
  await settle(10_000);
  // The answer is stored ten seconds after "Repeat" was pressed, so the press itself can't have
  // found it. The count of 1 below shows that the client waited instead of sending the photos
  // again.
  answers['GET /message/chat/5'] = [
    ...(OLD_CHAT.messages ?? []),
    { id: 3, type: 'user', text: 'Where?', files: [PHOTO_FILE] },
    { id: 4, type: 'assistant', text: 'At sea' },
  ];
  await settle(10_000);
  expect([shownTexts().at(-1), sent('POST /file/recognize').length]).toEqual(['At sea', 1]);
});
