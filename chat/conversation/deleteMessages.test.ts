// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sleep } from '~/foundation/format/sleep';
import { errorResponse, fakeService, streamResponse } from '~/foundation/http/testing/fakeService';
import { keyOfChat } from '../chatKeys';
import { updateChat } from '../chatStore';
import { initializeChats } from '../list/receiveChats';
import { currentChat } from '../openedChat';
import { fetchAndMergeMessages } from '../sending/storedMessages';
import {
  chunk,
  END_OF_ANSWER,
  NEXT_ANSWER,
  NEXT_QUESTION,
  OLD_CHAT,
  openPageWithOldChat,
  pairOf,
  streamHello,
} from '../testing/oldChatFixture';
import { closePage, questionAt, settle, shownTexts, visitChat } from '../testing/pageFixture';
import { markOrDeleteMessage } from './deleteMessages';
import { editQuestion, sendEdited } from './editQuestion';
import { repeatQuestion } from './repeatQuestion';
import { sendMessage } from './sendMessage';

// Checks what happens to a question and its answer when the user deletes them while the page and
// the service disagree about what is stored. The usual course is to fake the service, open chat 5,
// ask a question and press the delete button twice through markOrDeleteMessage, where the first
// press marks and the second deletes. Calls of settle in between let time pass for requests and
// waits. The outcome is read from the texts that are shown and from the ids in the DELETE
// requests, which reveal whether the right stored messages were hit.
beforeEach(openPageWithOldChat);
afterEach(closePage);

test('a late response with the messages does not bring back deleted ones', async () => {
  let stored = [...(OLD_CHAT.messages ?? []), { ...NEXT_QUESTION, id: 31 }, { ...NEXT_ANSWER, id: 32, text: 'Hello' }];
  // The first reading of the messages takes 5 seconds. Later ones find this list empty and wait 0
  // ms, so a reading that starts later can overtake the first.
  const delays = [5000];
  const { sent } = fakeService({
    'POST /message/streaming': streamHello,
    'GET /message/chat/5': async () => {
      // Taken before the wait, so that the slow response holds the list as it was at the time of
      // the request, with messages 31 and 32, even if the DELETE has replaced it meanwhile.
      const answer = stored;
      await sleep(delays.shift() ?? 0);
      return answer;
    },
    'DELETE /message/': () => {
      stored = OLD_CHAT.messages ?? [];
      return {};
    },
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  markOrDeleteMessage(currentChat().key, questionAt(2));
  // The question is looked up again because markOrDeleteMessage reads the mark from the message it
  // is given. The object from the first press has no mark, so it would be marked a second time and
  // not deleted.
  markOrDeleteMessage(currentChat().key, questionAt(2));
  await settle(1000);
  expect(shownTexts()).toEqual(['Hi', 'Hello']);
  // Passes the 5 seconds of the slow response, which still contains the deleted pair.
  await settle(10_000);
  expect(shownTexts()).toEqual(['Hi', 'Hello']);
  expect(sent('DELETE /message/')).toHaveLength(1);
});

test('a failed question that the service does not have is only deleted here', async () => {
  const { sent } = fakeService({
    'POST /message/streaming': () => errorResponse(500),
    'GET /message/chat/5': OLD_CHAT.messages,
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'Lost');
  await settle(10_000);
  markOrDeleteMessage(currentChat().key, questionAt(2));
  expect(questionAt(2).isMarkedToDelete).toBe(true);
  markOrDeleteMessage(currentChat().key, questionAt(2));
  await settle();
  expect(shownTexts()).toEqual(['Hi', 'Hello']);
  // No stored message was matched to the question, so deleteMessagesEverywhere has no id to send
  // and skips the request.
  expect(sent('DELETE /message/')).toEqual([]);
});

test('a failed question that the service has stored later is also deleted there', async () => {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': () => errorResponse(500),
    'GET /message/chat/5': OLD_CHAT.messages,
  };
  const { sent } = fakeService(answers);
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  // The service has stored the question although it responded with a 500. The fake looks up its
  // answers at each call, so from now on a reading can give the question its id 3.
  answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), NEXT_QUESTION];
  await settle(60_000);
  markOrDeleteMessage(currentChat().key, questionAt(2));
  markOrDeleteMessage(currentChat().key, questionAt(2));
  await settle(1000);
  expect(shownTexts()).toEqual(['Hi', 'Hello']);
  expect(sent('DELETE /message/')).toEqual([{ chatId: 5, messageIds: [3] }]);
});

test.each([
  [
    'deleted',
    (key: string) => {
      markOrDeleteMessage(key, questionAt(4));
      markOrDeleteMessage(key, questionAt(4));
    },
  ],
  [
    'edited',
    (key: string) => {
      // The edit must be open first, because sendEdited looks for the message that is being edited
      // and returns if there is none.
      editQuestion(key, questionAt(4));
      sendEdited(key, 'Even more');
    },
  ],
])('a failed question that is %s does not change an earlier question with the same text', async (_, act) => {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': () => errorResponse(500),
    'GET /message/chat/5': OLD_CHAT.messages,
  };
  const { sent } = fakeService(answers);
  await visitChat(5);
  const { key } = currentChat();
  sendMessage(key, 'More');
  await settle(10_000);
  // The service now has an answered question with the same text, but the one that failed here is
  // not stored.
  answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), NEXT_QUESTION, NEXT_ANSWER];
  await fetchAndMergeMessages(key);
  // The failed question stays as a fifth message. If it were matched by its text alone, it would
  // merge with the third one, and deleting it would remove the stored pair.
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'More', 'Hello there', 'More']);
  act(key);
  await settle(1000);
  // After an edit, a new version may follow in fifth place, so the comparison covers the four
  // messages that must survive.
  expect(shownTexts().slice(0, 4)).toEqual(['Hi', 'Hello', 'More', 'Hello there']);
  expect(sent('DELETE /message/')).toEqual([]);
});

test('a question whose job has failed is shown once, and is also deleted on the service', async () => {
  const { sent } = fakeService({
    'POST /message': { jobId: 1 },
    'GET /jobs/1': { status: 'error', data: { message: 'No' } },
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), NEXT_QUESTION],
  });
  // Replaces the model of the chat, so that the question is handled as a job: the service returns
  // a job id, and the failure shows up when the job is read.
  initializeChats({ chats: [{ ...OLD_CHAT, model: 'o3-pro' }], folders: [] });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(10_000);
  // The stored copy with id 3 and the question asked here must become one message. The failed job
  // counts as a 500, although reading it succeeded.
  expect([shownTexts(), currentChat().send.error]).toMatchObject([['Hi', 'Hello', 'More'], { statusCode: 500 }]);
  markOrDeleteMessage(currentChat().key, questionAt(2));
  markOrDeleteMessage(currentChat().key, questionAt(2));
  await settle(1000);
  expect(sent('DELETE /message/')).toEqual([{ chatId: 5, messageIds: [3] }]);
});

test('a question that failed while the service could not be checked is also deleted there', async () => {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': () => errorResponse(500, { message: 'No' }),
    'GET /message/chat/5': () => errorResponse(503),
  };
  const { sent } = fakeService(answers);
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(20_000);
  // The service can be read again just before the deletion. The question still has no id, so
  // deleteMarkedMessages loads the messages first and finds id 3.
  answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), NEXT_QUESTION];
  markOrDeleteMessage(currentChat().key, questionAt(2));
  markOrDeleteMessage(currentChat().key, questionAt(2));
  await settle(1000);
  expect([shownTexts(), sent('DELETE /message/')]).toEqual([['Hi', 'Hello'], [{ chatId: 5, messageIds: [3] }]]);
});

test('a failed question that the user has deleted cannot be repeated', async () => {
  // The question is stored without an answer, because the stream below breaks off after its first
  // part.
  let stored: unknown = [...(OLD_CHAT.messages ?? []), { id: 3, type: 'user', text: 'More' }];
  const { sent } = fakeService({
    'POST /message/streaming': () => streamResponse(chunk('Hel'), new Error('gone')),
    'GET /message/chat/5': () => stored,
    'DELETE /message/': () => {
      stored = OLD_CHAT.messages;
      return {};
    },
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  expect(currentChat().send.error).not.toBeNull();
  markOrDeleteMessage(currentChat().key, questionAt(2));
  markOrDeleteMessage(currentChat().key, questionAt(2));
  await settle(1000);
  expect(shownTexts()).toEqual(['Hi', 'Hello']);
  // Deleting the question also settles its state. Otherwise the error would stay, and with it a
  // question that could be repeated.
  expect(currentChat().send.error).toBeNull();

  repeatQuestion(currentChat().key);
  await settle(1000);
  expect(shownTexts()).toEqual(['Hi', 'Hello']);
  expect(sent('DELETE /message/')).toEqual([{ chatId: 5, messageIds: [3] }]);
  // The count is still 1, the first sending, so the repetition has sent nothing.
  expect(sent('POST /message/streaming')).toHaveLength(1);
});

test.each([
  ['an answer', () => streamResponse(chunk('Late'), END_OF_ANSWER)],
  [
    'the error that the question asks for a picture',
    () => errorResponse(400, { type: 'ImageIntentError', message: 'a cat' }),
  ],
])('a late response with %s is ignored if the user has deleted the question', async (_, late) => {
  fakeService({
    'POST /message/streaming': () => sleep(80_000).then(late),
    'GET /message/chat/5': OLD_CHAT.messages,
  });
  const handOver = vi.fn(async () => undefined);
  await visitChat(5);
  sendMessage(currentChat().key, 'Draw a cat', { handOver });
  // The page must have stopped waiting by now, since a busy chat refuses the delete button, but
  // the response, due after 80 seconds, must still be outstanding.
  await settle(70_000);
  markOrDeleteMessage(currentChat().key, questionAt(2));
  markOrDeleteMessage(currentChat().key, questionAt(2));
  // Reaches 90 seconds in total, so the late response has arrived.
  await settle(20_000);
  expect(shownTexts()).toEqual(['Hi', 'Hello']);
  expect(handOver).not.toHaveBeenCalled();
});

// Each row gives the response to the question, what the service stores after the two older pairs,
// and the ids that may be deleted. In the last row the stored pair 5 and 6 has the same text but
// belongs to another question, because the one asked here was refused.
test.each([
  ['answered', streamHello, pairOf(5, 'Go on', 'Hello'), [5, 6]],
  ['refused', () => errorResponse(403, { message: 'No', type: 'NoAccessError' }), [], []],
  [
    'refused right after the same question',
    () => errorResponse(403, { message: 'No', type: 'NoAccessError' }),
    pairOf(5, 'Go on', 'Hello'),
    [],
  ],
])(
  'if the messages could not be loaded, deleting a question that was %s does not delete an earlier one with the same text',
  async (_, answer, stored, messageIds) => {
    const answers: Record<string, unknown> = {
      'POST /message/streaming': answer,
      'GET /message/chat/5': () => errorResponse(500),
      'GET /user': {},
      'DELETE /message/': {},
    };
    const { sent } = fakeService(answers);
    // Puts the chat in the state before its messages have loaded, so the page cannot know that "Go
    // on" was asked before.
    updateChat(keyOfChat(5), { messages: [], hasLoadedMessages: false });
    await visitChat(5);
    const { key } = currentChat();
    sendMessage(key, 'Go on');
    const asked = questionAt(0);
    // Searches by id, because the position of the question changes from 0 once older messages are
    // loaded above it.
    const findAsked = () => currentChat().messages.find(({ id }) => id === asked.id);
    await settle(400);
    // The service recovers after the question has got its response. Message 1 has the same text as
    // the new question and must not be mistaken for it.
    answers['GET /message/chat/5'] = [...pairOf(1, 'Go on', 'Hello'), ...pairOf(3, 'Why?', 'So'), ...stored];
    await settle(5000);
    markOrDeleteMessage(key, asked);
    // Uses the current object, which carries the mark from the first press.
    markOrDeleteMessage(key, findAsked() ?? asked);
    await settle(1000);
    expect(findAsked()).toBeUndefined();
    // An empty list of ids means that no request is sent at all, not a request without ids.
    expect(sent('DELETE /message/')).toEqual(messageIds.length > 0 ? [{ chatId: 5, messageIds }] : []);
  },
);
