/*
 * Sends requests to the chat routes inside the test process, and calls the small Python runner
 * directly. Before each test, `beforeEach` builds a new service and signs in a premium account, so
 * chats, jobs and answer settings don't pass from one test to the next. `enter` returns helpers
 * that carry the account's cookie; the tests prepare data through the `/control` routes and then
 * check what the other routes return. Streams have to be read to their end before the stored
 * messages are checked, because an answer is stored when its stream ends. Some tests wait in real
 * time.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { beforeEach, describe, expect, it } from 'vitest';
import { runPython, UnsupportedPythonError } from '../answer/simplePython';
import { createService } from '../app';
import type { ChatRecord, MessageRecord } from '../types';

type App = ReturnType<typeof createService>;

/** Creates a new account and signs in with it. */
async function enter(app: App, record: object = {}) {
  const created = await app.request('/control/users', {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(record),
  });
  // The new account comes with a session token, so no login request is needed. The token goes into
  // the cookie of each later request.
  const { token, user } = await created.json();
  // Returns the raw response, for tests that look at the status, the headers or the pieces of a
  // stream. Without a body, `JSON.stringify(undefined)` gives undefined, so a GET request carries
  // none.
  const request = (method: string, path: string, body?: unknown) =>
    app.request(path, {
      method,
      headers: { cookie: `token=${token}`, 'content-type': 'application/json' },
      body: JSON.stringify(body),
    });
  // Parses the body without looking at the status. A refusal therefore arrives as an ordinary
  // object, and a test that cares about the status has to use `request`.
  const call = async (method: string, path: string, body?: unknown) => (await request(method, path, body)).json();
  return {
    id: user.id as number,
    request,
    get: (path: string) => call('GET', path),
    post: (path: string, body: unknown = {}) => call('POST', path, body),
    // The given fields come last and replace the defaults, so a test names only what matters to
    // it.
    createChat: async (fields: object = {}): Promise<ChatRecord> =>
      call('POST', '/api/message/context', { title: 'Talk', chatModel: 'gpt-4.1-mini', ...fields }),
  };
}

/**
 * Waits for the end of the stream and keeps the borders between the pieces, so that tests can
 * count and compare them.
 */
async function piecesOf(response: Response): Promise<Uint8Array[]> {
  const pieces = [];
  for await (const piece of response.body as unknown as AsyncIterable<Uint8Array>) pieces.push(piece);
  return pieces;
}

/** Splits a stream into its JSON objects. Quotes in texts are escaped, so `}{"type"` only appears between objects. */
function eventsOf(pieces: Uint8Array[]): { type: string; data: never }[] {
  // The bytes are joined before they are decoded, because a piece can end in the middle of a
  // character.
  const body = Buffer.concat(pieces).toString('utf8');
  // Two objects that touch, `{"type":"a"}{"type":"b"}`, get a comma between them and then parse as
  // one array.
  return JSON.parse(`[${body.replaceAll('}{"type"', '},{"type"')}]`);
}

const idsOf = ({ chats }: { chats: ChatRecord[] }) => chats.map(({ id }) => id);

let app: App;
let ada: Awaited<ReturnType<typeof enter>>;

beforeEach(async () => {
  app = createService({ deliverEmail: () => {}, control: true });
  ada = await enter(app, { subscription: { type: 'premium' } });
});

describe('a streamed answer', () => {
  // Puts together the data of all events of one type, in the order in which they arrived.
  const join = (events: { type: string; data: unknown }[], wanted: string) =>
    events
      .filter(({ type }) => type === wanted)
      .map(({ data }) => data)
      .join('');

  it('has the same text in its pieces, in its last event and in the chat', async () => {
    // This setting has neither a text nor an error, so `applyScript` keeps the answer that the
    // service writes itself.
    await ada.post('/control/answers', { pieceMs: 0 });
    const { id } = await ada.createChat({ chatModel: 'o4-mini' });
    const text = 'Формула и таблица, пожалуйста';
    const response = await ada.request('POST', '/api/message/streaming', {
      text,
      chatId: id,
      withPotentialQuestions: true,
    });
    expect(response.headers.get('content-type')).toContain('text/event-stream');
    const events = eventsOf(await piecesOf(response));
    const end = events.at(-1)?.data as unknown as { mainText: string; questions: string[] };
    expect(events[0]).toEqual({ type: 'botType', data: 'o4-mini' });
    // A client that adds up the chunks must end with the same text as one that reads only the last
    // event.
    expect(join(events, 'chunk')).toBe(end.mainText);
    expect(end.mainText).toContain('\\frac');
    expect(end.questions).toHaveLength(3);
    expect(join(events, 'reasoningContent')).toContain('Формула');
    const messages: MessageRecord[] = await ada.get(`/api/message/chat/${id}`);
    // The question is stored before the stream starts and the answer when it ends, which gives
    // this order.
    expect(messages.map(({ type, text }) => [type, text])).toEqual([
      ['user', text],
      ['assistant', end.mainText],
    ]);
  });

  it('arrives exactly as a test has set it, and is stored even if the client leaves', async () => {
    const { id } = await ada.createChat();
    const send = () => ada.request('POST', '/api/message/streaming', { text: 'Hi', chatId: id });
    // The umlauts and the emoji take several bytes each, so cutting the text into five pieces must
    // not damage them. With `times: 1` the setting is used up by the next question.
    await ada.post('/control/answers', { text: 'Grüße 👋 an alle', pieces: 5, times: 1 });
    const pieces = await piecesOf(await send());
    expect(pieces).toHaveLength(5);
    expect(join(eventsOf(pieces), 'chunk')).toBe('Grüße 👋 an alle');

    // "ä" is the two bytes c3 a4. The first piece loses a4 and the second starts with it, followed
    // by the closing quote and brace, so the border lies inside the character.
    const raw = [Buffer.from('{"type":"chunk","data":"ä').subarray(0, -1), Buffer.from([0xa4, 0x22, 0x7d])];
    // Only bytes are set here and no text, so this answer isn't stored. That is why the check at
    // the end finds two answers for three questions.
    await ada.post('/control/answers', { chunks: raw.map((piece) => piece.toString('base64')), times: 1 });
    expect((await piecesOf(await send())).map((piece) => Buffer.from(piece))).toEqual(raw);

    await ada.post('/control/answers', { text: 'Whole', pieces: 5, pieceMs: 5, times: 1 });
    // Cancelling the body stands for a client that leaves early. The whole text must be stored all
    // the same.
    await (await send()).body?.cancel();
    // The request is over for the client, so the test has to give the service a moment to store
    // the answer.
    await sleep(20);
    const messages: MessageRecord[] = await ada.get(`/api/message/chat/${id}`);
    expect(messages.filter(({ type }) => type === 'assistant').map(({ text }) => text)).toEqual([
      'Grüße 👋 an alle',
      'Whole',
    ]);
  });

  it('lists a source for each marker', async () => {
    await ada.post('/control/answers', { pieceMs: 0 });
    const { id } = await ada.createChat({ chatModel: 'perplexity' });
    await piecesOf(await ada.request('POST', '/api/message/streaming', { text: 'What is a good habit?', chatId: id }));
    const [, answer] = await ada.get(`/api/message/chat/${id}`);
    // Collects the numbers in order of appearance: "a [1] b [2]" gives 1 and 2.
    const markers = [...answer.text.matchAll(/\[(\d+)\]/g)].map(([, number]) => Number(number));
    const sources = answer.text.split('\n').filter((line: string) => line.includes('https://'));
    expect(markers.length).toBeGreaterThan(1);
    // Compares the markers with 1, 2, 3 and so on, up to the number of lines with a link. A
    // missing, repeated or misplaced marker fails.
    expect(markers).toEqual(sources.map((_: string, index: number) => index + 1));
  });
});

it('answers with slow models and assistants through jobs, which only their owner can poll', async () => {
  // Replaces the job's usual four seconds. The first poll has to come within these 30 ms, and the
  // wait of 60 ms below reaches past them.
  await ada.post('/control/answers', { jobMs: 30 });
  const { id } = await ada.createChat({ chatModel: 'o3-pro' });
  const { jobId } = await ada.post('/api/message', { text: 'Hi', chatId: id });
  expect((await ada.get(`/api/jobs/${jobId}`)).status).toBe('processing');
  await sleep(60);
  const { status, data } = await ada.get(`/api/jobs/${jobId}`);
  expect([status, data.chatModel]).toEqual(['completed', 'o3-pro']);
  expect((await ada.get(`/api/message/chat/${id}`)).at(-1).text).toBe(data.answer);
  // Another account gets the same 404 as for a job that doesn't exist.
  expect((await (await enter(app)).request('GET', `/api/jobs/${jobId}`)).status).toBe(404);
});

describe('the chat list', () => {
  it('has pages, starts with the pinned chats, and contains no chats in folders', async () => {
    const { chatIds } = await ada.post('/control/chats', { userId: ada.id, count: 20, messages: 2 });
    const [oldest, second] = chatIds;
    const folder = await ada.post('/api/folder', { name: 'Work', model: null });
    // `isInternational` isn't among the fields that the route knows. It is dropped, and the pin
    // still takes effect.
    await ada.post('/api/message/change-context-model', { chatId: oldest, isPinned: true, isInternational: false });
    await ada.post('/api/message/change-context-model', { chatId: second, folderId: folder.id });

    const first = await ada.post('/api/message/contexts', { offset: 0 });
    const rest = await ada.post('/api/message/contexts', { offset: 15, takeCount: 15 });
    // One of the 20 chats is in a folder, so the list has 19: a full page of 15 and a rest of 4.
    expect([first.hasMoreChats, rest.hasMoreChats]).toEqual([true, false]);
    expect(idsOf(first)[0]).toBe(oldest);
    // Together the two pages must hold each chat outside the folder exactly once.
    expect([...idsOf(first), ...idsOf(rest)].sort()).toEqual(chatIds.filter((id: number) => id !== second));
    expect(idsOf(await ada.post('/api/message/contexts', { offset: 0, folderId: folder.id }))).toEqual([second]);

    const start = await ada.get(`/api/message/contexts/${second}`);
    // The 15 chats of the first page, and the named chat, which isn't among them because it is in
    // a folder.
    expect(start.chats).toHaveLength(16);
    expect(start.chats.at(-1)).toMatchObject({ id: second, folderId: folder.id, messages: [{}, {}] });
    // Neither 0 nor NaN finds a chat, so nothing is added to the page.
    for (const id of ['0', 'undefined']) expect((await ada.get(`/api/message/contexts/${id}`)).chats).toHaveLength(15);

    await ada.request('DELETE', '/api/folder', { folderId: folder.id });
    expect((await ada.request('GET', `/api/message/chat/${second}`)).status).toBe(404);
  });

  it('finds the category of a new chat a moment later', async () => {
    const chat = await ada.createChat({ title: 'A recipe for dinner' });
    expect(chat.category).toBe('common');
    // The category shows up only after a delay of about two seconds, and the test waits for it in
    // real time.
    await sleep(2050);
    expect(await ada.get(`/api/message/context/${chat.id}`)).toEqual({ id: chat.id, category: 'food' });
    expect(idsOf(await ada.post('/api/message/contexts', { offset: 0, category: 'food' }))).toEqual([chat.id]);
  });

  it('contains chats, folders and an assistant in the demo account', async () => {
    const login = await app.request('/api/login', {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ email: 'demo@tavrin.example', password: 'tavrin-demo' }),
    });
    // The demo account exists already and signs in with its password, so the helpers of `enter`
    // don't apply here.
    const headers = { cookie: `token=${(await login.json()).token}`, 'content-type': 'application/json' };
    const { chats } = await (await app.request('/api/message/contexts/undefined', { headers })).json();
    // The last pinned chat is at index 1, so no chat after the second is pinned.
    expect(chats.map(({ isPinned }: ChatRecord) => isPinned).lastIndexOf(true)).toBe(1);
    const folders = await (await app.request('/api/folder', { headers })).json();
    expect(folders.map((folder: { chats: unknown[] }) => folder.chats.length)).toEqual([2, 2]);
    const page = { method: 'POST', headers, body: '{"offset":0}' };
    const assistants = await (await app.request('/api/message/assistants', page)).json();
    // For arrays, `toMatchObject` also compares the length: there must be exactly one assistant,
    // and it must point to its own chat.
    expect(assistants.chats).toMatchObject([{ assistant: { chatContextId: assistants.chats[0].id } }]);
  });
});

it("refuses all requests for another account's chat", async () => {
  const { chatIds } = await ada.post('/control/chats', { userId: ada.id, messages: 2 });
  const [chatId] = chatIds;
  const messages = await ada.get(`/api/message/chat/${chatId}`);
  const messageId = messages[1].id;
  const eve = await enter(app);
  // Each entry is a method, a path and perhaps a body. They name the chat, or a message in it, in
  // each way that the routes accept.
  const calls: [string, string, object?][] = [
    ['GET', `/api/message/chat/${chatId}`],
    ['GET', `/api/message/context/${chatId}`],
    ['POST', `/api/message/share/${chatId}`],
    ['POST', '/api/message/streaming', { text: 'Hi', chatId }],
    ['POST', '/api/message', { text: 'Hi', chatId }],
    ['POST', '/api/message/change-context-model', { chatId, title: 'Mine' }],
    ['POST', '/api/message/context/calculate', { text: 'Hi', chatId, model: 'gpt-4o' }],
    ['POST', '/api/message/run-code', { messageId, blockIndex: 0 }],
    ['POST', '/api/speech', { messageId }],
    ['DELETE', '/api/message/', { chatId, messageIds: [messageId] }],
    ['DELETE', '/api/message/context', { chatId: [chatId] }],
  ];
  for (const [method, path, body] of calls) {
    // The path stands on both sides so that a failed comparison shows which route it was.
    expect([path, (await eve.request(method, path, body)).status]).toEqual([path, 404]);
  }
  // This route doesn't refuse an unknown id. It returns the account's own list, which is empty
  // here.
  expect(idsOf(await eve.get(`/api/message/contexts/${chatId}`))).toEqual([]);
  // The refused requests must not have changed, added or deleted a message either.
  expect(await ada.get(`/api/message/chat/${chatId}`)).toEqual(messages);
});

it("shares the current state of a chat without its owner's private data", async () => {
  const { promt } = await ada.post('/api/promt', { text: 'My secret instruction' });
  const { id } = await ada.createChat({ promtId: promt.id });
  const { token } = await ada.post(`/api/message/share/${id}`);
  // Read as text, so that the search below covers each field of the answer, whatever its name.
  const shared = await (await app.request(`/api/message-share/${token}`)).text();
  expect(JSON.parse(shared)).toMatchObject({ title: 'Talk', messages: [] });
  expect(shared).not.toContain('secret');
});

describe('refusals', () => {
  // Each row has the account's settings, the fields that replace those of a plain "Hi" message,
  // and the expected type of the refusal.
  it.each([
    [{}, { text: 'x'.repeat(2501) }, 'MaximumLengthMessageError'],
    [{}, { model: 'gpt-5-pro' }, 'CanNotChangeGPTModel'],
    [{ freeRequestsLimit: 0, extraRequestsCount: 10 }, {}, 'NotSubscriptionNotLeftAnswerCountError'],
    [{ subscription: { type: 'standard', leftAnswersCount: 0 } }, {}, 'SubscriptionNotLeftAnswerCountError'],
    [
      { subscription: { type: 'standard', leftAnswersCount: 1 } },
      { model: 'gpt-4o' },
      'NotEnoughLimitAnswerCountError',
    ],
  ])('%j sending %j: %s', async (record, message, type) => {
    const visitor = await enter(app, record);
    const { id } = await visitor.createChat();
    const refused = await visitor.request('POST', '/api/message/streaming', { text: 'Hi', chatId: id, ...message });
    expect([refused.status, (await refused.json()).type]).toEqual([403, type]);
    // The question is stored only after the checks and the payment, so a refused one leaves the
    // chat empty.
    expect(await visitor.get(`/api/message/chat/${id}`)).toEqual([]);
  });

  it('takes the cost of an answer from the plan', async () => {
    await ada.post('/control/answers', { text: 'Yes', pieces: 1 });
    const { id } = await ada.createChat();
    const message = { text: 'x'.repeat(6001), chatId: id, model: 'gpt-4o' };
    // Asked while the chat is still empty, which is also its state when the message below is paid
    // for. Both costs therefore come from the same input.
    const cost = await ada.post('/api/message/context/calculate', { ...message, promtId: null });
    expect(cost).toEqual({ requestLengthCoefficient: 2, decreasedRequestCount: 6 });
    const before = (await ada.get('/api/user')).subscription.leftAnswersCount;
    await piecesOf(await ada.request('POST', '/api/message/streaming', message));
    expect((await ada.get('/api/user')).subscription.leftAnswersCount).toBe(before - 6);
  });
});

describe('running Python', () => {
  // In the second program, x is 7: -7 // 2 rounds down to -4, -7 % 3 takes the sign of the divisor
  // and gives 2, and -2 ** 2 is -4 because the power comes before the minus.
  it.each([
    ['print("a", 1, 2.0)  # note', 'a 1 2.0'],
    ['x = 7\nprint(-x // 2, -x % 3, x / 2, 2 ** x, -2 ** 2)', '-4 2 3.5 128 -4'],
    ['n = 1234.565\nprint(f"{n:,.1f} and {n * 2}")\nprint("=" * 3)', '1,234.6 and 2469.13\n==='],
  ])('%j', (program, stdout) => {
    expect(runPython(program)).toEqual({ stdout, stderr: '' });
  });

  // Several of these are valid Python, but lie outside the small part that is supported. Two would
  // build a huge text or number, so they must be refused before the work is done.
  it.each([
    'import os',
    'for i in range(3):\n  print(i)',
    'print(len("a"))',
    'print(True)',
    'print("a" * 10 ** 9)',
    'print(f"{1:>5}")',
    'print("a", sep="")',
    'print(1) + print(2)',
    'x = 9 ** 999\nprint(x ** 999)',
  ])('refuses %j instead of guessing', (program) => {
    // The class matters: the route that runs code turns only this error into a message for the
    // user and throws others on.
    expect(() => runPython(program)).toThrow(UnsupportedPythonError);
  });
});
