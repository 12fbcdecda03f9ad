/*
 * Checks that a streamed answer comes out the same wherever its bytes are cut, and that reading a
 * long one takes linear time. Objects and stray text are encoded into one body, cut into pieces
 * and served through a real stream reader. The events read from it are folded one by one into a
 * `GrowingAnswer`, which the tests then compare.
 */
import { expect, test } from 'vitest';
import type { ByteReader } from '~/foundation/http/httpClient';
import { MAX_LINEAR_GROWTH } from '~/tests/timeGrowth';
import { applyAnswerEvent, EMPTY_ANSWER, type GrowingAnswer, readAnswerEvents } from './answerStream';

function readerOf(pieces: Uint8Array[]): ByteReader {
  const body = new ReadableStream<Uint8Array<ArrayBuffer>>({
    start(controller) {
      // One piece becomes one result of `read()`, so the cuts that a test makes reach the decoder
      // unchanged.
      for (const piece of pieces) controller.enqueue(new Uint8Array(piece));
      controller.close();
    },
  });
  return body.getReader();
}

async function read(pieces: Uint8Array[]): Promise<GrowingAnswer> {
  let answer = EMPTY_ANSWER;
  for await (const events of readAnswerEvents(readerOf(pieces))) answer = events.reduce(applyAnswerEvent, answer);
  return answer;
}

/**
 * Objects follow each other without a separator and strings go in raw, so that a test can put
 * broken text between objects.
 */
const write = (...objects: (object | string)[]) =>
  new TextEncoder().encode(objects.map((part) => (typeof part === 'string' ? part : JSON.stringify(part))).join(''));

const chunk = (data: string) => ({ type: 'chunk', data });
const FAILURE = { type: 'streamingError', data: ' limit' };
const RESULT = { type: 'finalResult', data: { mainText: 'Done', questions: ['Why?'] } };

const TRICKY_TEXT = 'Привет 👋 "quoted" \\ {brace} }{ ```ts\nconst a = "{";\n```';

test('the network can cut the bytes of an answer anywhere', async () => {
  // In the last body, the scanner drops `{ stray` and `{oops}`, because neither a quote nor a
  // closing brace follows the opening one. The text that remains is "abc".
  const bodies = [
    write({ type: 'botType', data: 'gpt-5' }, chunk(TRICKY_TEXT), ' \n', { type: 'ping' }, chunk('👩‍👩‍👧'), RESULT),
    write({ type: 'reasoningContent', data: 'Hm…' }, chunk('Hi'), FAILURE, chunk(' more')),
    write(chunk('Hi'), FAILURE, RESULT),
    write('x } ,', chunk('a'), '{ stray', chunk('b'), '{oops}', chunk('c')),
  ];
  for (const body of bodies) {
    const whole = await read([body]);
    // Two empty answers would also be equal, so the comparisons below prove something only if
    // there is a text.
    expect(whole.text).not.toBe('');
    expect(await read(Array.from(body, (byte) => Uint8Array.of(byte)))).toEqual(whole);
    for (let cut = 1; cut < body.length; cut++) {
      expect(await read([body.slice(0, cut), body.slice(cut)])).toEqual(whole);
    }
  }
});

test.each([
  ['pieces are joined', [chunk('He'), chunk('llo')], { text: 'Hello' }],
  ['anything that is no known event is ignored', ['}, ', { type: 'new' }, { other: 1 }, chunk('Hi')], { text: 'Hi' }],
  ['the result replaces the pieces', [chunk('Do'), RESULT], { text: 'Done', questions: ['Why?'] }],
  ['a result can also come without an event around it', [{ mainText: 'Done', questions: [] }], { text: 'Done', questions: undefined }],
  ['an event with only questions does not change the text', [chunk('Hi'), { questions: ['Why?'] }], { text: 'Hi', questions: ['Why?'] }],
  ['the first of two results counts', [RESULT, { mainText: 'Other' }], { text: 'Done' }],
  ['pieces after an error are ignored', [chunk('Hi'), FAILURE, chunk('!')], { text: 'Hi limit', hasFailed: true }],
  ['a complete text after an error is used', [chunk('Hi'), FAILURE, RESULT], { text: 'Done', hasFailed: true }],
  ['a result without content is an error', [{ type: 'finalResult', data: null }], { hasFailed: true }],
  [
    'the reasoning stays active until the complete text arrives',
    [{ type: 'reasoningContent', data: 'Hm' }, chunk('a')],
    { reasoning: 'Hm', isReasoningActive: true },
  ],
])('%s', async (_, objects, expected) => {
  // Only the properties named in a row are compared.
  expect(await read([write(...objects)])).toMatchObject(expected);
});

test('a long object in many pieces takes no more time for each piece', async () => {
  const timeFor = async (words: number) => {
    const text = 'word {"} '.repeat(words);
    const body = write(chunk(text));
    const pieces = Array.from({ length: Math.ceil(body.length / 200) }, (_, i) => body.slice(i * 200, (i + 1) * 200));
    const start = process.cpuUsage();
    expect((await read(pieces)).text).toBe(text);
    const { user, system } = process.cpuUsage(start);
    return user + system;
  };
  // The time of this first run is dropped, because code that has just been loaded runs slower.
  await timeFor(6250);
  let inParts = 0;
  // 32 × 6250 words are as many as the 200,000 below, so the ratio stays near 1 if the time is
  // linear. Reading the whole beginning again for each piece would bring it towards 32.
  for (let part = 0; part < 32; part++) inParts += await timeFor(6250);
  expect((await timeFor(200_000)) / inParts).toBeLessThan(MAX_LINEAR_GROWTH);
});
