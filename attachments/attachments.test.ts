// @vitest-environment jsdom
import type { ClipboardEvent } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { parseFile } from '~/foundation/api/fileApi';
import { HttpError } from '~/foundation/http/httpError';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import {
  attachFiles,
  attachmentStore,
  hasAttachments,
  pastePicture,
  readAttachments,
  removeDocument,
  setAttachmentsIfNone,
  takeAttachments,
} from './attachments';
import { loadKeptAttachments, toKeptAttachments } from './keptAttachments';

const KEY = 'a chat';

// Vitest moves this call above the imports, so `attachments.ts` gets the mocked `parseFile` too.
vi.mock('~/foundation/api/fileApi', () => ({ parseFile: vi.fn() }));
const service = vi.mocked(parseFile);

const document = new File(['text'], 'annual.report.pdf');
const picture = new File(['picture'], 'a.png', { lastModified: 1 });

beforeEach(() => {
  URL.createObjectURL = vi.fn(({ name }: File) => `blob:${name}`) as typeof URL.createObjectURL;
  // Every browser has this function, but jsdom lacks it.
  Blob.prototype.arrayBuffer = async () => new ArrayBuffer(0);
});
afterEach(() => {
  // `true` replaces the whole state. Merging an empty object would keep the attachments under
  // `KEY`, which the tests share.
  attachmentStore.setState({}, true);
  toastStore.setState({ shown: [] });
});

test('a document goes only with the next message, and returns to the composer if that is refused', async () => {
  service.mockResolvedValue({ text: 'Growth', fileId: '7' });
  // The upload succeeds, which ends the steps, so the picture after the document is never
  // attached.
  await attachFiles(KEY, [document, picture]);
  const taken = takeAttachments(KEY);
  expect(taken).toEqual({
    pictures: [],
    document: { name: 'annual.report', format: 'PDF', text: 'Growth', fileId: '7', textId: expect.any(String) },
  });
  expect(hasAttachments(readAttachments(KEY))).toBe(false);
  // This works because `takeAttachments` has emptied the composer; with anything attached, the
  // call would do nothing.
  setAttachmentsIfNone(KEY, taken);
  expect(readAttachments(KEY).document?.fileId).toBe('7');
});

test('if the service refuses a document, the picture after it is attached', async () => {
  service.mockRejectedValue(new HttpError(422, { message: 'Unreadable' }));
  await attachFiles(KEY, [document, picture]);
  // The toast about mixing pictures and documents is shown as well, so the list can't be compared
  // as a whole.
  expect(toastStore.getState().shown.map(({ title }) => title)).toContain('Unreadable');
  expect(readAttachments(KEY)).toMatchObject({ document: null, uploading: null });
  // 'refused' is the one result of an upload after which `carryOutSteps` goes on to the next step.
  expect(readAttachments(KEY).pictures).toHaveLength(1);
});

test('after a reload, the user is told that the upload of a document was cut off', async () => {
  // This promise never settles, so the document stays in `uploading`. For the same reason
  // `attachFiles` isn't awaited; it sets `uploading` before it first waits.
  service.mockReturnValue(new Promise(() => {}));
  void attachFiles(KEY, [document]);
  const kept = toKeptAttachments(readAttachments(KEY));
  expect(kept && (await loadKeptAttachments(kept))).toBeUndefined();
  expect(toastStore.getState().shown.map(({ title }) => title)).toEqual(['error_upload_files']);
});

test('a document that the user removes during its upload does not come back', async () => {
  // The removal happens while the service is reading. `uploading` is then no longer the label that
  // `attachDocument` has set, so the result is discarded.
  service.mockImplementation(async () => {
    removeDocument(KEY);
    return { text: 'Growth', fileId: '7' };
  });
  await attachFiles(KEY, [document]);
  expect(readAttachments(KEY).document).toBeNull();
});

test('a document that is chosen offline is attached once the device is online, unless it was removed', async () => {
  // `uploadWithRetry` checks the connection every 3 seconds, and the fake clock lets two minutes
  // offline pass at once.
  vi.useFakeTimers();
  const line = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const lost = new HttpError(500, {}, false);
  const live = async (isRemoved: boolean) => {
    // The reset also clears the call count, so each run starts from zero. The first upload fails
    // without an answer, and a second one would succeed.
    service.mockReset().mockRejectedValueOnce(lost).mockResolvedValue({ text: 'Growth', fileId: '7' });
    line.mockReturnValue(false);
    const attached = attachFiles(KEY, [document]);
    // That is about 40 checks, none of which may give up or upload again while the device is
    // offline.
    await vi.advanceTimersByTimeAsync(120_000);
    expect(readAttachments(KEY).uploading?.name).toBe('annual.report');
    if (isRemoved) removeDocument(KEY);
    line.mockReturnValue(true);
    // Ten seconds are enough for the next check, at most 3 seconds away, to notice the connection
    // or the removal.
    await vi.advanceTimersByTimeAsync(10_000);
    await attached;
  };
  await live(true);
  // After the removal, the wait ends by throwing the old failure. `attachDocument` turns it into
  // 'removed', so there is neither a second upload nor a toast.
  expect(service).toHaveBeenCalledTimes(1);
  expect(toastStore.getState().shown).toEqual([]);
  await live(false);
  expect(readAttachments(KEY).document?.text).toBe('Growth');
  line.mockRestore();
  vi.useRealTimers();
});

test('the same picture is attached only once', async () => {
  await attachFiles(KEY, [picture]);
  // `attachPicture` finds a picture with the same name, size and date, and returns without
  // changing the state.
  await attachFiles(KEY, [picture]);
  expect(readAttachments(KEY).pictures).toHaveLength(1);
});

test.each([
  { source: 'a screenshot', types: ['Files'], isAttached: true },
  { source: 'a picture file on a Mac, with its name as text', types: ['text/plain', 'Files'], isAttached: true },
  { source: 'a picture on a web page', types: ['text/html', 'Files'], isAttached: true },
  { source: 'cells of a table', types: ['text/plain', 'text/html', 'Files'], isAttached: false },
])('the picture of $source is attached when it is pasted: $isAttached', async ({ types, isAttached }) => {
  const items = [{ type: 'image/png', getAsFile: () => picture }];
  const preventDefault = vi.fn();
  pastePicture(KEY, { clipboardData: { items, types }, preventDefault } as unknown as ClipboardEvent);
  // `pastePicture` returns no promise to await. It raises the loading count before it returns, so
  // zero means that the copying has ended, or never began.
  await vi.waitFor(() => expect(readAttachments(KEY).loadingCount).toBe(0));
  expect(readAttachments(KEY).pictures).toHaveLength(isAttached ? 1 : 0);
  // For table cells the event must keep its default action, or the browser wouldn't paste their
  // text.
  expect(preventDefault).toHaveBeenCalledTimes(isAttached ? 1 : 0);
});
