// @vitest-environment jsdom
import { MantineProvider } from '@mantine/core';
import { fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { setNativeBridge } from '~/foundation/native/nativeBridge';
import { createFakeBridge, type FakeBridge } from '~/foundation/native/testing/fakeBridge';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { PhotoSourceSheet } from './PhotoSourceSheet';
import { readDraftPhotos } from './studioDraft';

// jsdom doesn't implement this function. The stub gives each photo the same address, so the tests
// compare file types instead.
URL.createObjectURL = () => 'blob:photo';

const photos = () => readDraftPhotos().map(({ file }) => file?.type);
const messages = () => toastStore.getState().shown.map(({ title }) => title);

let bridge: FakeBridge;
// The warnings are reset before each test, because the refusal tests wait for a call and must not
// see an earlier one. The bridge is set before the sheet is rendered.
beforeEach(() => {
  vi.spyOn(console, 'warn').mockReset().mockReturnValue();
  bridge = createFakeBridge();
  setNativeBridge(bridge);
  render(
    <MantineProvider env="test">
      <PhotoSourceSheet isOpen onClose={() => {}} onOpenGallery={() => {}} />
    </MantineProvider>,
  );
});

const takePhoto = () => fireEvent.click(screen.getByRole('button', { name: 'camera' }));

test("a photo from the phone's camera reaches the studio", async () => {
  takePhoto();
  await vi.waitFor(() => expect(photos()).toEqual(['image/jpeg']));
  expect(messages()).toEqual([]);
});

test.each([
  ['is closed', 'User cancelled photos app', []],
  ['is not allowed', 'User denied access to camera', ['error_upload_files']],
])('a camera that %s adds nothing', async (_, refusal, expected) => {
  bridge.phone.methods['Camera.getPhoto'] = () => Promise.reject(new Error(refusal));
  // The draft isn't emptied between tests and may still hold the photo from the test above, so the
  // result is compared with the state before the click.
  const before = photos();
  takePhoto();
  // The sheet logs the warning and then shows its message without a pause between them, so both
  // are done when this wait ends.
  await vi.waitFor(() => expect(console.warn).toHaveBeenCalled());
  expect(messages()).toEqual(expected);
  expect(photos()).toEqual(before);
});
