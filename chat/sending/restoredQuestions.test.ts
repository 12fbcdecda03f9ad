// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test } from 'vitest';
import { readAttachments } from '~/attachments/attachments';
import { keepFile } from '~/attachments/keptFiles';
import { sleep } from '~/foundation/format/sleep';
import { fakeService, streamResponse } from '~/foundation/http/testing/fakeService';
import { draftStore, writeDraft } from '~/messages/composer/composerDraft';
import { keyOfChat } from '../chatKeys';
import { isBusy, updateChat } from '../chatStore';
import { markOrDeleteMessage } from '../conversation/deleteMessages';
import { editQuestion } from '../conversation/editQuestion';
import { repeatQuestion } from '../conversation/repeatQuestion';
import { sendMessage } from '../conversation/sendMessage';
import { applyKeptDraft } from '../drafts/wholeDraft';
import { initializeChats } from '../list/receiveChats';
import { currentChat } from '../openedChat';
import { questionsUnderWay, restoreQuestions } from '../questions/questionsUnderWay';
import {
  chunk,
  MAX_QUICK_ANSWER_WAIT_MS,
  NEXT_ANSWER,
  NEXT_QUESTION,
  OLD_CHAT,
  openPageWithOldChat,
  PHOTO_FILE,
  pairOf,
  streamHello,
} from '../testing/oldChatFixture';
import { closePage, openPage, questionAt, settle, shownTexts, unsentTexts, visitChat } from '../testing/pageFixture';
import type { ServerChat } from '../types';
import { loadMessages } from './storedMessages';

// Chat 5 starts out with two messages, "Hi" and "Hello". That is why many checks below skip them
// with slice(2) or expect them at the head of the list.
beforeEach(openPageWithOldChat);
afterEach(closePage);

test.each([
  ['returns to the composer of the next page if the service has not stored it', [], ['More']],
  ['is not kept if the service has stored it', [NEXT_QUESTION], []],
])('a question whose answer has failed half way %s', async (_, stored, expected) => {
  // The stream breaks off after the first piece of the answer. Whether the question counts as lost
  // then depends on what the history of chat 5 holds.
  fakeService({
    'POST /message/streaming': () => streamResponse(chunk('Hel'), { type: 'streamingError', data: '' }),
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), ...stored],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(10_000);
  const kept = questionsUnderWay(currentChat().key);
  // With nothing stored, "More" is still under way. With NEXT_QUESTION in the history, the service
  // has it, and the list for the next page is empty.
  expect(kept.map(({ text }) => text)).toEqual(expected);
  // Closing and opening again plays the reload. The list was read before that, since it is handed
  // to the new page by hand.
  closePage();
  openPage({ chats: [OLD_CHAT], folders: [], settings: { isStreamingActive: true } });
  await visitChat(5);
  restoreQuestions(currentChat().key, kept);
  await settle(20_000);
  // The chat shows the same two messages in both cases. A returned question belongs in the
  // composer alone, so a copy left in the chat would fail here.
  expect([shownTexts(), unsentTexts()]).toEqual([['Hi', 'Hello'], expected]);
});

test.each([
  ['has failed', { status: 'error', data: { message: 'Too hard' } }, ['Think'], { payload: { message: 'Too hard' } }],
  ['is done', { status: 'completed', data: { answer: 'Deep' } }, ['Think', 'Deep'], null],
])('the next page asks the service about the job of a slow answer, which %s', async (_, job, expected, error) => {
  // The history has the question but no answer, so "Deep" can only come from the job.
  const stored = [...(OLD_CHAT.messages ?? []), { id: 3, type: 'user', text: 'Think' }];
  fakeService({ 'GET /message/chat/5': stored, 'GET /jobs/7': job });
  // The page knows "Think" before the question is restored. The two must become one message: the
  // expected texts hold "Think" once.
  initializeChats({ chats: [{ ...OLD_CHAT, messages: stored as ServerChat['messages'] }], folders: [] });
  await visitChat(5);
  const { key } = currentChat();
  restoreQuestions(key, [
    { id: 'a', state: 'sent', text: 'Think', after: 0, sentAt: Date.now(), kind: 'slow', jobId: 7 },
  ]);
  await settle();
  // The chat is busy as soon as the question is restored, and the outcome of the job is in within
  // the next four seconds.
  expect(isBusy(currentChat())).toBe(true);
  await settle(4000);
  expect(shownTexts().slice(2)).toEqual(expected);
  // For the finished job, "error &&" leaves null, so the chat must have no error at all. For the
  // failed one it becomes a matcher for the service's message.
  expect([isBusy(currentChat()), currentChat().send.error]).toEqual([false, error && expect.objectContaining(error)]);
});

test.each([
  ['about a photo returns with the photo, although the same text without a photo was answered', ['b'], undefined, 1],
  [
    'without a photo returns, although the same text with a photo was answered',
    ['a', 'b'],
    [{ name: 'a.png', uploadUrl: '/a.png' }],
    0,
  ],
])('a lost question %s', async (_, ids, files, photoCount) => {
  const [question, answer] = pairOf(3, 'Go on', 'So');
  // The stored question takes its files from the table. In the first case it has none, so it can't
  // be "b", which has a photo. In the second case it is "b", and "a" is the one left over.
  fakeService({ 'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), { ...question, files }, answer] });
  // Emptying the chat and marking it as not loaded makes the page take its history from the fake
  // service, including the pair added above.
  updateChat(keyOfChat(5), { messages: [], hasLoadedMessages: false });
  await visitChat(5);
  const { key } = currentChat();
  await loadMessages(key);
  const attached = { pictures: [keepFile(new File(['a'], 'a.png')).id], document: null };
  const left = ids.map((id) => ({ id, text: 'Go on', attached: id === 'b' ? attached : undefined }));
  // A time of 0 lies decades back, so no wait that counts from the sending can still be running.
  restoreQuestions(
    key,
    left.map((asked) => ({ ...asked, state: 'sent', after: 2, sentAt: 0 })),
  );
  await settle(60_000);
  // Four messages are the old pair and the stored pair. The lost question adds no fifth one, as
  // its text has gone to the composer.
  expect([shownTexts().length, draftStore.getState().texts[key]]).toEqual([4, 'Go on']);
  expect(readAttachments(key).pictures).toHaveLength(photoCount);
});

test('an unsent question that an earlier version has stored returns to the composer, although the same was asked before', async () => {
  fakeService({ 'GET /message/chat/5': OLD_CHAT.messages });
  await visitChat(5);
  const { key } = currentChat();
  // An entry with only an id and a text has no state, time or place in the history. JSON.parse
  // returns any, so the type check lets it through.
  await applyKeptDraft(key, JSON.parse('{ "underWay": [{ "id": "a", "text": "Hi" }] }'));
  await settle(1000);
  expect([shownTexts(), draftStore.getState().texts[key]]).toEqual([['Hi', 'Hello'], 'Hi']);
});

test('questions of an earlier page stand where the service has stored them, even while the user edits one of them', async () => {
  const stored = [
    ...(OLD_CHAT.messages ?? []),
    { ...NEXT_QUESTION, text: 'One' },
    { ...NEXT_QUESTION, id: 4, text: 'Two' },
  ];
  fakeService({ 'GET /message/chat/5': stored });
  updateChat(keyOfChat(5), { messages: [], hasLoadedMessages: false });
  await visitChat(5);
  const { key } = currentChat();
  await loadMessages(key);
  // The place is counted from 0, so this is the fourth message, "Two". Its editing begins before
  // the restored questions are matched with the stored ones.
  editQuestion(key, questionAt(3));
  // The order differs from that of the service, which has "One" before "Two". "Three" is not
  // stored at all and has to end up last.
  const left = ['Two', 'One', 'Three'].map((text) => ({ id: text, text, after: 2, sentAt: Date.now() }));
  restoreQuestions(
    key,
    left.map((asked) => ({ ...asked, state: 'lost' })),
  );
  await settle(1000);
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'One', 'Two', 'Three']);
  // The message has taken over the id of the restored question and kept both its service id and
  // its editing state. Losing the latter would close the editor under the user's hands.
  expect(questionAt(3)).toMatchObject({ id: 'Two', messageId: 4, isEditing: true });
});

test('a question whose photos the browser has lost is not sent again if the service has answered it', async () => {
  const stored = [{ ...NEXT_QUESTION, files: [PHOTO_FILE] }, NEXT_ANSWER];
  fakeService({ 'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), ...stored] });
  updateChat(keyOfChat(5), { messages: [], hasLoadedMessages: false });
  await visitChat(5);
  const { key } = currentChat();
  await loadMessages(key);
  // No file was kept under this id, so the photo can't be compared or sent again. The stored
  // question must still be recognized as this one.
  const attached = { pictures: ['lost'], document: null };
  restoreQuestions(key, [{ id: 'a', state: 'sent', text: 'More', attached, after: 2, sentAt: Date.now() }]);
  await settle(1000);
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'More', 'Hello there']);
  expect([isBusy(currentChat()), questionsUnderWay(key)]).toEqual([false, []]);
});

test('a lost question is not taken for an old one with the same text, even if its page did not know the earlier messages', async () => {
  fakeService({
    'GET /message/chat/5': [...pairOf(1, 'Go on', 'So'), ...pairOf(3, 'Why?', 'So'), ...pairOf(5, 'How?', 'So')],
  });
  updateChat(keyOfChat(5), { messages: [], hasLoadedMessages: false });
  await visitChat(5);
  const { key } = currentChat();
  await loadMessages(key);
  // Without "after", nothing tells which messages came before the question. The only stored "Go
  // on" is the oldest of three answered questions and must not be taken for it.
  restoreQuestions(key, [{ id: 'a', state: 'sent', text: 'Go on', sentAt: 0 }]);
  await settle(1000);
  expect([shownTexts().length, draftStore.getState().texts[key]]).toEqual([6, 'Go on']);
});

test('if the service has stored a question of an earlier page, the client waits for its answer, although an old question has the same text', async () => {
  const stored = [...pairOf(1, 'Go on', 'So'), { ...NEXT_QUESTION, text: 'Go on' }];
  fakeService({ 'GET /message/chat/5': () => stored });
  updateChat(keyOfChat(5), { messages: [], hasLoadedMessages: false });
  await visitChat(5);
  const { key } = currentChat();
  await loadMessages(key);
  // Here too "after" is missing, but the last stored "Go on" has no answer yet. That one is
  // matched, not the answered one above it.
  restoreQuestions(key, [{ id: 'a', state: 'sent', text: 'Go on', sentAt: Date.now() }]);
  await settle(1000);
  expect(isBusy(currentChat())).toBe(true);
  // The answer arrives only after the chat was seen to be busy. The handler reads the list at each
  // request, so a later look finds it.
  stored.push(NEXT_ANSWER);
  await settle(10_000);
  expect(shownTexts()).toEqual(['Go on', 'So', 'Go on', 'Hello there']);
});

test.each([
  ['', 2],
  [', and the other browser tab could not load the history', undefined],
])('a question of another browser tab is found, although the same text was sent here since%s', async (_, after) => {
  // The pair with the ids 3 and 4 comes from the other tab. This page was opened with the old chat
  // only and doesn't know it yet.
  const stored = [...(OLD_CHAT.messages ?? []), ...pairOf(3, 'Go on', 'So')];
  fakeService({
    'POST /message/streaming': () => {
      // The question sent here is stored behind the other tab's, with the same text. Each must
      // keep its own answer: "So" for the first, "Hello" for the second.
      stored.push(...pairOf(5, 'Go on', 'Hello'));
      return streamHello();
    },
    'GET /message/chat/5': () => stored,
  });
  await visitChat(5);
  const { key } = currentChat();
  sendMessage(key, 'Go on');
  await settle(10_000);
  // The own question went out about 10 seconds ago, so 20 seconds puts the other tab's question
  // before it.
  restoreQuestions(key, [{ id: 'a', state: 'sent', text: 'Go on', after, sentAt: Date.now() - 20_000 }]);
  await settle(60_000);
  expect([shownTexts(), unsentTexts()]).toEqual([['Hi', 'Hello', 'Go on', 'So', 'Go on', 'Hello'], []]);
});

test('of two questions with the same text, the next page waits for the answer to the open one', async () => {
  const stored = [...(OLD_CHAT.messages ?? []), { ...NEXT_QUESTION, text: 'Go on' }, ...pairOf(4, 'Go on', 'So')];
  fakeService({ 'GET /message/chat/5': () => stored });
  updateChat(keyOfChat(5), { messages: [], hasLoadedMessages: false });
  await visitChat(5);
  const { key } = currentChat();
  await loadMessages(key);
  restoreQuestions(key, [{ id: 'a', state: 'lost', text: 'Go on', after: 2, sentAt: Date.now() }]);
  await settle(1000);
  // The answer to the first "Go on" gets the highest id, as it is stored after the second question
  // and its answer. Going by ids alone would put it at the end, but it is expected right below its
  // own question.
  stored.push({ ...NEXT_ANSWER, id: 6 });
  await settle(10_000);
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'Go on', 'Hello there', 'Go on', 'So']);
});

test('a lost question stays in the chat while the user edits it', async () => {
  fakeService({ 'GET /message/chat/5': OLD_CHAT.messages });
  await visitChat(5);
  const { key } = currentChat();
  const lost = ['One', 'Two'].map((text) => ({ id: text, state: 'lost' as const, text, after: 0, sentAt: Date.now() }));
  restoreQuestions(key, lost);
  await settle(1000);
  // A draft under the key "edit One" is what marks "One" as being edited. "Two" has no such draft,
  // so after a minute it moves to the composer while "One" stays.
  writeDraft('edit One', 'Another');
  await settle(60_000);
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'One']);
  expect(draftStore.getState().texts).toMatchObject({ [key]: 'Two', 'edit One': 'Another' });
});

test('if "Repeat" was pressed for a question of an earlier page, the question is sent again when its wait is over', async () => {
  const { sent } = fakeService({
    'GET /message/chat/5': OLD_CHAT.messages,
    'POST /file/recognize': { text: 'At sea' },
  });
  await visitChat(5);
  const { key } = currentChat();
  const attached = { pictures: ['https://files.example/photo.png'], document: null };
  const left = {
    id: 'a',
    state: 'sent',
    text: 'Where?',
    attached,
    after: 2,
    sentAt: Date.now(),
    kind: 'quick',
  } as const;
  restoreQuestions(key, [left]);
  // This stops 20 seconds before the wait for a quick answer is over, so the question is still
  // open when "Repeat" is pressed. The 40 seconds after that lead past the end.
  await settle(MAX_QUICK_ANSWER_WAIT_MS - 20_000);
  repeatQuestion(key);
  await settle(40_000);
  expect([shownTexts().slice(2), unsentTexts()]).toEqual([['Where?', 'At sea'], []]);
  // Exactly one request: restoring sends nothing by itself, and the repetition must not go out
  // twice.
  expect(sent('POST /file/recognize')).toHaveLength(1);
});

test('a question of an earlier page that the user deletes stays away, even if a check is under way', async () => {
  let stored = [...(OLD_CHAT.messages ?? []), NEXT_QUESTION];
  // Each look takes 10 seconds and reads the list only at its end, so a look can begin before the
  // deletion and finish after it.
  fakeService({
    'GET /message/chat/5': () => sleep(10_000).then(() => stored),
    'DELETE /message/': () => {
      stored = OLD_CHAT.messages ?? [];
      return {};
    },
  });
  await visitChat(5);
  const { key } = currentChat();
  restoreQuestions(key, [{ id: 'a', state: 'sent', text: 'More', after: 2, sentAt: Date.now() }]);
  await settle(80_000);
  // The first call only marks the message, the second deletes it.
  markOrDeleteMessage(key, questionAt(2));
  markOrDeleteMessage(key, questionAt(2));
  // Long enough for a look that was under way to end. Its result must neither show the question
  // again nor put it into the composer.
  await settle(20_000);
  expect([shownTexts(), unsentTexts()]).toEqual([['Hi', 'Hello'], []]);
});

test('of several questions of an earlier page, those that the service lacks return to the composer in their order', async () => {
  const { sent } = fakeService({ 'GET /message/chat/5': OLD_CHAT.messages });
  await visitChat(5);
  const { key } = currentChat();
  // One question for each stage a page can be left in. The last one was still being prepared, so
  // it has neither a place in the history nor a time.
  const left = [
    { id: 'a', state: 'lost' as const, text: 'One', after: 0 },
    { id: 'b', state: 'sent' as const, text: 'Two', after: 0 },
    { id: 'c', state: 'preparing' as const, text: 'Three' },
  ];
  await applyKeptDraft(key, { underWay: left });
  await settle(60_000);
  expect(draftStore.getState().texts[key]).toBe('One\nTwo\nThree');
  expect(shownTexts()).toEqual(['Hi', 'Hello']);
  expect(questionsUnderWay(key)).toEqual([]);
  // Questions that were lost wait for the user in the composer. None of them is sent without being
  // asked for.
  expect(sent('POST /message/streaming')).toEqual([]);
});

test.each([
  { what: 'a text', model: 'gpt-5', hasPhoto: false, waitMs: 10_000 },
  { what: 'a photo', model: 'gpt-5', hasPhoto: true, waitMs: MAX_QUICK_ANSWER_WAIT_MS },
  { what: 'a photo for a slow model', model: 'o3-pro', hasPhoto: true, waitMs: 4 * MAX_QUICK_ANSWER_WAIT_MS },
])('the wait for $what that never arrived counts from the time of the request', async ({ model, hasPhoto, waitMs }) => {
  const { sent } = fakeService({ 'GET /message/chat/5': OLD_CHAT.messages });
  await visitChat(5);
  const { key } = currentChat();
  const pictures = hasPhoto ? ['https://files.example/photo.png'] : [];
  const kind = model === 'gpt-5' ? 'quick' : 'slow';
  const leave = (text: string, ageMs: number) =>
    restoreQuestions(key, [
      {
        id: text,
        state: 'sent',
        text,
        attached: { pictures, document: null },
        after: 0,
        sentAt: Date.now() - ageMs,
        kind,
      },
    ]);

  // A day is longer than the waits in the table, so the question returns at once, after a single
  // look at the history.
  leave('Of yesterday', 24 * 60 * 60 * 1000);
  await settle();
  expect([unsentTexts(), shownTexts(), isBusy(currentChat())]).toEqual([['Of yesterday'], ['Hi', 'Hello'], false]);
  expect(readAttachments(key).pictures).toMatchObject(pictures.map((url) => ({ url })));
  expect(sent('GET /message/chat/5')).toHaveLength(1);

  leave('Of just now', 5000);
  // The question is already 5 seconds old. For the text, 10,000 - 5,001 = 4,999 ms pass here,
  // which leaves it 1 ms short of the end; the next settle adds that one. A wait counted from the
  // restoring would still have 5 seconds to go.
  await settle(waitMs - 5001);
  const isTold = waitMs > 60_000;
  expect(questionsUnderWay(key)).toMatchObject([{ state: isTold ? 'lost' : 'sent' }]);
  await settle(1);
  // After a long wait, the page has already told the user that the second question got no answer. Then this question
  // stays in the chat, where the user can repeat it. Otherwise it returns to the composer.
  expect(unsentTexts()).toEqual([isTold ? 'Of yesterday' : 'Of just now\nOf yesterday']);
  // A question the user was told about stays in the chat as the third message. Otherwise the chat
  // is back to its first two, and the newer text stands above the older one in the composer.
  expect(shownTexts().slice(2)).toEqual(isTold ? ['Of just now'] : []);
  expect(questionsUnderWay(key)).toMatchObject(isTold ? [{ text: 'Of just now', state: 'refused' }] : []);
});
