/*
 * Tests the assistant routes through the whole app, by passing requests to it directly instead of
 * opening a port. All tests share one service, but before each test `enter` creates a new user
 * through the control routes and returns a function that sends requests with that user's cookie.
 * The tests cover answers that use instructions and documents, refused settings, access by another
 * user, and web pages.
 */
import { beforeEach, expect, it } from 'vitest';
import { createService } from '../app';

const service = createService({ deliverEmail: () => {}, control: true });
const json = { 'content-type': 'application/json' };

async function enter() {
  const created = await service.request('/control/users', {
    method: 'POST',
    headers: json,
    body: JSON.stringify({ subscription: { type: 'premium' }, assistantToken: 500 }),
  });
  const cookie = `token=${(await created.json()).token}`;
  // A form is sent without a content type, because the runtime must add one with the boundary
  // between the form's parts. The JSON header would make the upload unreadable.
  return (method: string, path: string, body?: object) =>
    service.request(`/api${path}`, {
      method,
      headers: body instanceof FormData ? { cookie } : { cookie, ...json },
      body: body instanceof FormData ? body : JSON.stringify(body),
    });
}

function formWith(name: string, text: string): FormData {
  const form = new FormData();
  form.append('file', new File([text], name));
  return form;
}

const ASSISTANT = {
  name: 'Porter',
  instructions: 'Help our guests',
  model: 'gpt-4.1',
  telegramToken: '',
  maxRequestCount: 30,
  threadTtlDays: 30,
  isTelegramBotActive: false,
  isRecognizeActive: false,
  startAssistantMessage: '',
  files: [] as number[],
  telegramAccessIds: [],
  calendarEmail: null,
  calendarToken: null,
  timezone: 'Europe/Paris',
  isCalendarActive: false,
};

let call: Awaited<ReturnType<typeof enter>>;

beforeEach(async () => {
  call = await enter();
});

it('uses its instructions and documents in its answers', async () => {
  await service.request('/control/answers', { method: 'POST', headers: json, body: '{"jobMs":0}' });
  const upload = formWith('house.txt', 'Breakfast is served from seven.\nThe sauna closes at ten.');
  const source = await (await call('POST', '/assistant/file', upload)).json();
  const assistant = await (await call('POST', '/assistant/init', { ...ASSISTANT, files: [source.id] })).json();

  const ask = async (text: string) => {
    const sent = await call('POST', '/message', { text, chatId: assistant.chatContextId, assistantId: assistant.id });
    const { jobId } = await sent.json();
    const answer = async () => (await call('GET', `/jobs/${jobId}`)).json();
    // The reply to a message only names a job, so the test asks for the job until it is completed,
    // and then reads the answer from it.
    await expect.poll(async () => (await answer()).status).toBe('completed');
    return (await answer()).data.answer;
  };
  const answer = await ask('When does the sauna close?');
  expect(answer).toContain('Help our guests');
  expect(answer).toContain('> The sauna closes at ten.');
  // The question shares words with the second line of the document only, so the first line must
  // not be quoted.
  expect(answer).not.toContain('Breakfast');

  // The assistant was created with this document, so this also checks that deleting it reaches
  // assistants that already use it.
  await call('DELETE', '/assistant/file', { fileId: source.id });
  expect(await ask('When does the sauna close?')).not.toContain('closes at ten');
});

// Each case changes one field of valid settings, so only that field can cause the 400. The name
// fails because it is empty after trimming, and 31 days is just above the limit of 30.
it.each([
  { name: ' ' },
  { instructions: '' },
  { model: 'gpt-5.2' },
  { telegramToken: '123:abc' },
  { threadTtlDays: 31 },
  { maxRequestCount: 0 },
])('refuses an assistant with %j', async (field) => {
  expect((await call('POST', '/assistant/init', { ...ASSISTANT, ...field })).status).toBe(400);
});

it('lets only the owner use documents and assistants', async () => {
  const source = await (await call('POST', '/assistant/file', formWith('secret.txt', 'Nobody knows'))).json();
  const { id } = await (await call('POST', '/assistant/init', ASSISTANT)).json();
  const stranger = await enter();
  // The service looks up ids in the caller's own chat book, so another user's id gives the same
  // 404 as an id that doesn't exist.
  expect((await stranger('POST', '/assistant/init', { ...ASSISTANT, files: [source.id] })).status).toBe(404);
  expect((await stranger('POST', '/assistant/update', { ...ASSISTANT, assistantId: id })).status).toBe(404);
  expect((await stranger('DELETE', '/assistant/file', { fileId: source.id })).status).toBe(404);
});

it('adds a web page only once, and refuses invalid addresses', async () => {
  const read = (url: string) => call('POST', '/assistant/url', { url });
  const first = await (await read('https://example.com/menu')).json();
  // The comparison includes the id, so a second entry for the same address would fail here.
  expect(await (await read('https://example.com/menu')).json()).toEqual(first);
  for (const url of ['javascript:alert(1)', 'menu', 'https://localhost/menu']) {
    expect((await read(url)).status).toBe(400);
  }
});
