// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test } from 'vitest';
import { errorResponse, fakeService, type SentRequest } from '~/foundation/http/testing/fakeService';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { closeAssistantEditor, openAssistantEditor } from '../assistantEditorState';
import { readChatAddress } from '../chatAddress';
import { chatWithId } from '../chatStore';
import { chooseFilter } from '../list/loadChats';
import { closePage, openPage, settle, visitChat } from '../testing/pageFixture';
import { fieldsOf, settingsOf } from './assistantFields';
import { saveAssistant } from './saveAssistant';
import { createSourceList, type SourceList } from './sourceList';

/**
 * The assistant of chat 7, with a document (id 1) and a web page (id 2). The name and the 5 bytes
 * of the document matter, because a case below adds an equal file.
 */
const PORTER = {
  id: 4,
  chatContextId: 7,
  name: 'Porter',
  model: 'gpt-4.1',
  files: [
    { id: 1, name: 'rules.txt', bytes: '5' },
    { id: 2, name: 'https://example.com/menu', url: 'https://example.com/menu' },
  ],
};
/**
 * Differs from the stored assistant in its name, so that a test can see whether a save took
 * effect.
 */
const settings = settingsOf({ ...fieldsOf(PORTER), name: 'Night porter' }, 'gpt-4.1', 'UTC', PORTER);

const file = (name: string, size = 1) => new File(['x'.repeat(size)], name);
const names = ({ store }: SourceList) => store.getState().sources.map(({ name }) => name);
const said = () => toastStore.getState().shown.map(({ title }) => title);

beforeEach(() => {
  // Every browser has this function, but jsdom lacks it.
  Blob.prototype.arrayBuffer = async () => new ArrayBuffer(0);
  openPage({ chats: [{ id: 7, title: 'Porter', model: 'gpt-4.1', assistant: PORTER }] });
});
afterEach(closePage);

test('uploads can end in any order, and each updates its own entry', async () => {
  const answers: ((answer: unknown) => void)[] = [];
  // Keeps the `resolve` function of each upload, so that the test can answer the requests in an
  // order of its choice.
  fakeService({ 'POST /assistant/file': () => new Promise((resolve) => answers.push(resolve)) });
  const list = createSourceList();
  list.addFiles([file('a.txt'), file('b.PDF'), file('c.md')]);
  await settle();
  // The answers arrive in reverse order, and the second upload fails. Its entry must disappear
  // without moving the ids 10 and 30 to the wrong names.
  answers[2]?.({ id: 30, name: 'c.md' });
  answers[1]?.(errorResponse(415, { message: 'Unreadable' }));
  answers[0]?.({ id: 10, name: 'a.txt' });
  await settle();
  expect(list.store.getState().sources).toMatchObject([
    { id: 10, name: 'a.txt', isLoading: false },
    { id: 30, name: 'c.md', isLoading: false },
  ]);
  expect(said()).toEqual(['Unreadable']);
});

// The list starts with 2 sources, so 19 more files would make 21. The whole batch is refused then,
// not just the last file, and no request is sent.
test.each([
  ['more than 20 sources', Array.from({ length: 19 }, (_, index) => file(`${index}.txt`)), 'maximum_files_exceeded'],
  ['a file that is no document', [file('song.mp3')], 'invalid_extension'],
  ['a file without an extension', [file('README')], 'invalid_extension'],
  ['the same file again', [file('rules.txt', 5)], 'duplicate_file'],
])('refuses %s', (_, files, reason) => {
  const { requests } = fakeService({});
  const list = createSourceList(PORTER.files);
  list.addFiles(files);
  expect([names(list).length, said(), requests]).toEqual([2, [reason], []]);
});

test('a web page that is added again is read again, and stays in the list if that fails', async () => {
  const { sent } = fakeService({ 'POST /assistant/url': () => errorResponse(502) });
  const list = createSourceList(PORTER.files);
  list.addPage('see example.com/menu');
  list.addPage('javascript:alert(1)//example.org');
  await settle();
  // The address is taken out of the typed text and sent with https, so the "javascript:" part
  // never reaches the service. Both requests fail: the page that was listed before stays, and the
  // new one is dropped.
  expect(sent('POST /assistant/url')).toEqual([{ url: 'https://example.com/menu' }, { url: 'https://example.org' }]);
  expect(names(list)).toEqual(['rules.txt', 'https://example.com/menu']);
  expect(said()).toEqual(['error_parse_link']);
});

test('a removed source is deleted on the service only after the assistant is saved without it', async () => {
  // The test replaces an entry of this object between the two saves, so the first save fails and
  // the second one succeeds.
  const answers: Record<string, unknown> = {
    'POST /assistant/update': () => errorResponse(500, { message: 'Busy' }),
    'POST /message/assistants': { chats: [], hasMoreChats: false },
  };
  const { sent } = fakeService(answers);
  const list = createSourceList(PORTER.files);
  const [rules] = list.store.getState().sources;
  if (rules) list.remove(rules);
  expect(await saveAssistant(settings, list, PORTER)).toBe(false);
  // A failed save returns before the deletion and keeps the removed ids in the list. This is why
  // the second save can still delete source 1.
  expect([said(), sent('DELETE /assistant/file')]).toEqual([['Busy'], []]);

  answers['POST /assistant/update'] = { ...PORTER, name: 'Night porter' };
  expect(await saveAssistant(settings, list, PORTER)).toBe(true);
  // `saveAssistant` doesn't wait for the deletion, so the requests for it have to run before they
  // are checked.
  await settle();
  expect(sent('POST /assistant/update')[1]).toMatchObject({ assistantId: 4, name: 'Night porter', files: [2] });
  expect(sent('DELETE /assistant/file')).toEqual([{ fileId: 1 }]);
  expect(chatWithId(7)).toMatchObject({ title: 'Night porter', assistant: { files: [{ id: 2 }] } });
});

const COOK = { ...PORTER, id: 5, chatContextId: 8, files: PORTER.files.slice(1) };

// Both sources are removed in each case. Cook, who is on the second page of assistants, still uses
// the web page with id 2, so just the document is deleted. If that page fails to load, nobody
// knows what is in use, and nothing is deleted.
test.each([
  ['while another assistant uses it', { chats: [{ id: 8, title: 'Cook', assistant: COOK }] }, [{ fileId: 1 }]],
  ['if not all assistants can be loaded', errorResponse(500), []],
])('a removed web page is not deleted on the service %s', async (_, secondPage, deleted) => {
  const { sent } = fakeService({
    'POST /assistant/update': PORTER,
    'POST /message/assistants': ({ body }: SentRequest) =>
      body.offset === 0 ? { chats: [{ id: 7, title: 'Porter' }], hasMoreChats: true } : secondPage,
  });
  const list = createSourceList(PORTER.files);
  for (const source of list.store.getState().sources) list.remove(source);
  await saveAssistant(settings, list, PORTER);
  await settle();
  expect(sent('DELETE /assistant/file')).toEqual(deleted);
});

test.each([
  ['opens its chat in the list of assistants', () => {}, { chatId: 8, filter: 'assistant' }],
  ['does not open its chat if the user has closed the editor', closeAssistantEditor, { chatId: 7, filter: 'all' }],
])('a new assistant %s', async (_, goOn, place) => {
  fakeService({ 'POST /assistant/init': { ...PORTER, id: 5, chatContextId: 8 } });
  await visitChat(7);
  openAssistantEditor();
  const saving = saveAssistant(settings, createSourceList());
  // Runs while the save is under way. `saveAssistant` prepares its check for a closed editor
  // before it first waits, so closing the editor here counts.
  goOn();
  expect(await saving).toBe(true);
  await settle();
  expect(readChatAddress()).toMatchObject(place);
  expect(chatWithId(8)?.assistant?.id).toBe(5);
});

test('if the response to a creation is lost, the assistant is found on the service and not created twice', async () => {
  const made = { ...PORTER, ...settings, id: 9, chatContextId: 90 };
  // Two of these could be confused with the new assistant, which has id 9. Id 3 has the same
  // fields but is older than the newest known id, 8. Id 8 has other instructions.
  const others = [PORTER, { ...made, id: 3 }, { ...made, id: 8, instructions: 'Another' }];
  let listed = others;
  const { sent } = fakeService({
    'POST /message/assistants': () => ({
      chats: listed.map((assistant) => ({ id: assistant.chatContextId, title: 'Porter', model: 'gpt-4.1', assistant })),
    }),
    'POST /assistant/init': () => errorResponse(502),
    'POST /assistant/update': ({ body }: SentRequest) => ({ ...made, name: body.name }),
  });
  // Loads the assistants, so that the highest known id is 8. Without this, it would be infinity,
  // and the lookup could never find id 9.
  await chooseFilter('assistant');
  const list = createSourceList();
  const first = saveAssistant(settings, list);
  await settle(60_000);
  expect(await first).toBe(false);

  // The new assistant is listed late. The second save uses the same source list, so it looks for
  // the first request's name, "Night porter", finds id 9 and updates it with the new name.
  listed = [made, ...others];
  expect(await saveAssistant({ ...settings, name: 'Day porter' }, list)).toBe(true);
  expect(sent('POST /assistant/init')).toHaveLength(1);
  expect(sent('POST /assistant/update')).toMatchObject([{ assistantId: 9, name: 'Day porter' }]);

  // A new source list stands for another editor, so the earlier creation isn't reused. This
  // creation loses its response too, and the lookup must return id 10, not its older twin with id
  // 9.
  listed = [{ ...made, id: 10, chatContextId: 91 }, ...listed];
  expect(await saveAssistant(settings, createSourceList())).toBe(true);
  expect(chatWithId(91)?.assistant?.id).toBe(10);
});
