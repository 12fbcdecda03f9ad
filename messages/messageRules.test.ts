/*
 * Checks the rules behind the message list: what is copied, which actions follow an error, when
 * the list follows its end, which question is repeated, how messages are cut into chunks and how
 * long a film is expected to take. Rules with several cases have a table whose rows run through
 * one assertion. The chunk tests cut a list once and then cut a changed list with the first result
 * as `previous`.
 */
import { describe, expect, it } from 'vitest';
import { HttpError } from '~/foundation/http/httpError';
import { clipboardTextOf } from './message/clipboardText';
import { actionsOf } from './message/errorActions';
import { CHUNK_LENGTH, countChunksFromEnd, cutIntoChunks } from './messageChunks';
import { findQuestionTextBefore } from './messageKinds';
import { expectedVideoTime } from './progress/generationTimes';
import { followsEnd, isFarFromEnd } from './scrollPosition';
import type { ChatMessage } from './types';

/**
 * The id is the text, so messages with equal texts need an `id` in `fields` or a spread over the
 * result. Otherwise they would count as the same message when chunks are cut.
 */
const message = (text: string, fields: Partial<ChatMessage> = {}): ChatMessage => ({
  id: text,
  text,
  isAssistant: false,
  label: '',
  ...fields,
});

describe('copying', () => {
  // Holds "[1]" in prose, in inline code and in a code block. Only the one in prose may disappear,
  // together with the two addresses at the end.
  const sources = 'Tea helps [1]. See `a[1]`.\n\n```js\na[1] = x[0]\n```\nhttps://a.example\nhttps://b.example';
  // In the first row the answer has a single source, so "[1]" goes but "[2011]" and "[45]" stay.
  // In the rows with a list, an address inside the last item belongs to the item and is kept.
  it.each([
    [
      'a search answer with the numbers in brackets that are no source markers',
      true,
      'perplexity',
      '*Miller v Hartnell* [2011] EWCA Civ 101, at [45] [1].\n\nhttps://a.example',
      '*Miller v Hartnell* [2011] EWCA Civ 101, at [45].',
    ],
    ["the user's text unchanged", false, undefined, 'Look [1]\nhttps://a.example', 'Look [1]\nhttps://a.example'],
    [
      'a search answer without markers and sources',
      true,
      'perplexity',
      sources,
      'Tea helps. See `a[1]`.\n\n```js\na[1] = x[0]\n```',
    ],
    [
      'an answer of another model unchanged',
      true,
      'gpt-5',
      'Take [1]:\nhttps://a.example',
      'Take [1]:\nhttps://a.example',
    ],
    [
      'the address in the last item of a list',
      true,
      'perplexity',
      'Shops [1]:\n- Tea\n  https://a.example',
      'Shops:\n- Tea\n  https://a.example',
    ],
    [
      'the address in the last item of a list, but not the sources directly below it',
      true,
      'perplexity',
      'Shops:\n- Tea\n  https://a.example\nhttps://b.example',
      'Shops:\n- Tea\n  https://a.example',
    ],
    ['an answer that contains only addresses', true, 'perplexity', 'https://a.example\n', 'https://a.example'],
  ])('takes %s', (_what, isAssistant, chatModel, text, copied) => {
    expect(clipboardTextOf(message(text, { isAssistant, chatModel }))).toBe(copied);
  });
});

// `canPay` is left out and so is false, which is why the rows that offer a plan or tokens don't
// offer to repeat the request.
describe('the actions offered after a failure', () => {
  const user = { isSignedIn: true, hasRequestsLeft: true };
  const spent = { isSignedIn: true, hasRequestsLeft: false };
  const visitor = { isSignedIn: false, hasRequestsLeft: false };
  // The same type can lead to different actions. "NoAccessError" offers a plan only with status
  // 403, and status 401 adds "repeat" only for a user who is signed in.
  // "MaximumLengthMessageError" is a limit for both groups, but a visitor is asked to register.
  it.each([
    [403, 'NoAccessError', user, ['plan']],
    [400, 'NoAccessError', user, []],
    [403, 'SomethingElse', user, []],
    [403, undefined, user, []],
    [403, 'AllImagesGenerateError', user, []],
    [403, 'AllImagesGenerateError', spent, ['plan']],
    [403, 'MaximumLengthMessageError', visitor, ['register']],
    [400, 'PromoChatLimitReachedError', visitor, ['register']],
    [400, 'AssistantNotLeftTokenError', user, ['tokens']],
    [401, undefined, visitor, ['login']],
    [401, undefined, user, ['login', 'repeat']],
    [500, undefined, user, ['repeat']],
    [502, undefined, user, ['repeat']],
    [504, undefined, visitor, ['repeat']],
  ])('%i %s', (status, type, who, ways) => {
    expect(actionsOf(new HttpError(status, { type }), who)).toEqual(ways);
  });

  it('offers to repeat the question when the answer broke off, whatever its status', () => {
    // Status 200 is below 500 and nothing is for sale here, so "repeat" can come only from
    // `isRefusal` returning false.
    expect(actionsOf(new HttpError(200, undefined, false), user)).toEqual(['repeat']);
  });
});

describe('the list’s end', () => {
  // With these sizes the end is reached at a `scrollTop` of 900, because 1000 - 100 = 900.
  const at = (scrollTop: number) => ({ scrollTop, scrollHeight: 1000, clientHeight: 100 });
  it.each([
    ['is followed while the answer grows below it', true, 800, 800, true],
    ['is no longer followed after the user scrolls up', true, 800, 790, false],
    ['is still not followed while the user scrolls down', false, 500, 600, false],
    ['is followed again when the user reaches it', false, 800, 899, true],
  ])('%s', (_what, wasFollowing, before, now, follows) => {
    expect(followsEnd(wasFollowing, before, at(now))).toBe(follows);
  });

  it('is far away when it is more than two screens below', () => {
    // At 700, 1000 - 700 - 100 = 200 pixels remain below, which is exactly two screens and not yet
    // far. At 699 it is 201.
    expect([isFarFromEnd(at(700)), isFarFromEnd(at(699))]).toEqual([false, true]);
  });
});

it("finds the user's last question, not an answer", () => {
  const messages = [message('ask'), message('answer', { isAssistant: true }), message('lost', { isAssistant: true })];
  // The first search skips the answer at place 1 and finds "ask". The second list starts with an
  // answer, so no question comes before place 1.
  expect([findQuestionTextBefore(messages, 2), findQuestionTextBefore(messages.slice(1), 1)]).toEqual([
    'ask',
    undefined,
  ]);
});

describe('chunks of messages', () => {
  // Each short message counts as 1000 characters, so the 25 messages make chunks of 10, 10 and 5,
  // with the ids 0 to 9, 10 to 19 and 20 to 24.
  const messages = Array.from({ length: 25 }, (_, index) => message(String(index)));
  const before = cutIntoChunks(messages);
  const idsOf = (chunks: typeof before) => chunks.map(({ messages }) => messages.map(({ id }) => id));

  it('are drawn again only where something changed', () => {
    const grown = { ...(messages.at(-1) as ChatMessage), text: 'grown' };
    const after = cutIntoChunks([...messages.slice(0, -1), grown], before);
    // Compares by identity, because an unchanged chunk must be the same object and not just an
    // equal one.
    expect(after.map((chunk, index) => chunk === before[index])).toEqual([true, true, false]);
    expect(after.flatMap(({ messages }) => messages)).toHaveLength(messages.length);
  });

  it('end after a long answer, so that one chunk is enough when a chat is first drawn', () => {
    const long = [0, 1, 2].map((id) => ({ ...message('a'.repeat(CHUNK_LENGTH)), id: String(id) }));
    expect(idsOf(cutIntoChunks(long))).toEqual([['0'], ['1'], ['2']]);
    expect(countChunksFromEnd(cutIntoChunks(long), CHUNK_LENGTH)).toBe(1);
  });

  // The inserted message lands between members of the second chunk, so that chunk grows to 11. The
  // 12 earlier messages get chunks of their own, with 10 and 2 messages, instead of filling up the
  // first old chunk.
  it.each([
    ['a message is deleted', messages.filter(({ id }) => id !== '3')],
    ['the first message of a chunk is deleted', messages.filter(({ id }) => id !== '10')],
    ['a message is inserted', messages.toSpliced(15, 0, message('new'))],
    [
      'earlier messages are added',
      [...Array.from({ length: 12 }, (_, index) => message(`earlier ${index}`)), ...messages],
    ],
    [
      'a message grows long',
      messages.map((old) => (old.id === '3' ? { ...old, text: 'a'.repeat(CHUNK_LENGTH) } : old)),
    ],
  ])('keep their messages when %s', (_what, changed) => {
    const after = cutIntoChunks(changed, before);
    expect(after.flatMap(({ messages }) => messages)).toEqual(changed);
    // A chunk that keeps its old key must not share it with a new one.
    expect(new Set(after.map(({ key }) => key)).size).toBe(after.length);
    const runOf = (chunks: typeof before, id: string) =>
      chunks.find(({ messages }) => messages.some((message) => message.id === id))?.key;
    // Messages that remain must be in a chunk with the same key as before. The deleted one is
    // skipped.
    for (const { id } of messages) {
      if (changed.some((message) => message.id === id)) expect(runOf(after, id)).toBe(runOf(before, id));
    }
  });
});

// "constructor" is a name that every plain object inherits, so it must get the same default time
// as an unknown model.
it.each([
  ['veo-3.1', 5, 98_000],
  ['kling-v2/master', 10, 250_000],
  ['sora-2', '12', 3_000_000],
  ['unknown', 5, 300_000],
  ['constructor', 5, 300_000],
])('expects %s with %s seconds to take a while', (model, duration, time) => {
  expect(expectedVideoTime(model, duration).time).toBe(time);
});
