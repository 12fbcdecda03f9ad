// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { parseFile } from '~/foundation/api/fileApi';
import { HttpError } from '~/foundation/http/httpError';
import { toastStore } from '~/foundation/ui/toasts';
import {
  attachFiles,
  attachmentStore,
  hasAttachments,
  removeDocument,
  returnAttachments,
  takeAttachments,
} from './attachments';

// Vitest moves this call above the imports, so `attachFiles` already gets the mocked `parseFile`.
vi.mock('~/foundation/api/fileApi', () => ({ parseFile: vi.fn() }));
const service = vi.mocked(parseFile);

/**
 * Only the last extension becomes the format, so the dot in `annual.report` must survive in the
 * name.
 */
const document = new File(['text'], 'annual.report.pdf');
const picture = new File(['picture'], 'a.png', { lastModified: 1 });

// jsdom has no `createObjectURL`, which attaching a picture calls.
beforeEach(() => {
  URL.createObjectURL = vi.fn(({ name }: File) => `blob:${name}`) as typeof URL.createObjectURL;
});
// The stores outlive a test, so what is attached or shown would leak into the next one.
afterEach(() => {
  takeAttachments();
  toastStore.setState({ shown: [] });
});

test('a document goes with the next message only, and back when that is refused', async () => {
  service.mockResolvedValue({ text: 'Growth', fileId: '7' });
  await attachFiles([document, picture]);
  const taken = takeAttachments();
  // No pictures, because the steps end at the first document that is read.
  expect(taken).toEqual({
    pictures: [],
    document: { name: 'annual.report', format: 'PDF', text: 'Growth', fileId: '7' },
  });
  expect(hasAttachments(attachmentStore.getState())).toBe(false);
  returnAttachments(taken);
  expect(attachmentStore.getState().document?.fileId).toBe('7');
});

test('a document that the service refuses leaves room for the picture after it', async () => {
  // A refusal lets the loop go on to the picture.
  service.mockRejectedValue(new HttpError(422, { message: 'Unreadable' }));
  await attachFiles([document, picture]);
  expect(toastStore.getState().shown.map(({ title }) => title)).toContain('Unreadable');
  expect(attachmentStore.getState()).toMatchObject({ document: null, uploading: null });
  expect(attachmentStore.getState().pictures).toHaveLength(1);
});

test('a document that was removed while it was read does not come back', async () => {
  // Removing clears `uploading` during the request, so the late result no longer matches the
  // awaited label and is dropped.
  service.mockImplementation(async () => {
    removeDocument();
    return { text: 'Growth', fileId: '7' };
  });
  await attachFiles([document]);
  expect(attachmentStore.getState().document).toBeNull();
});

// Sameness means equal name, size and modification time.
test('the same picture is attached once', async () => {
  await attachFiles([picture]);
  await attachFiles([picture]);
  expect(attachmentStore.getState().pictures).toHaveLength(1);
});
