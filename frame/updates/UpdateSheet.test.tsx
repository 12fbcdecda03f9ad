// @vitest-environment jsdom
import { MantineProvider } from '@mantine/core';
import { fireEvent, render, screen } from '@testing-library/react';
import { beforeAll, expect, it, vi } from 'vitest';
import { UpdateSheet } from './UpdateSheet';

/**
 * The size is chosen for its rounding: 15_938_355 / 1_048_576 is just under 15.2 and is shown as
 * "15.2 MB".
 */
const updateInfo = {
  versionName: '1.5.0',
  versionCode: 150,
  mandatory: false,
  minSdk: 24,
  publishedAt: '2026-01-10T00:00:00Z',
  apk: { url: '', sha256: '', sizeBytes: 15_938_355 },
};

// jsdom has no `setPointerCapture`, so a call to it during a drag would throw without this stub.
beforeAll(() => {
  Element.prototype.setPointerCapture = () => {};
});

/**
 * `isOpen` stays true whatever `onClose` is told, so one rendered sheet can be closed in several
 * ways, one after the other. The `test` environment of Mantine turns off transitions and portals.
 */
function showSheet(mandatory: boolean) {
  const onClose = vi.fn();
  render(
    <MantineProvider env="test">
      <UpdateSheet
        isOpen
        onClose={onClose}
        updateInfo={{ ...updateInfo, mandatory }}
        status="idle"
        updateType="native"
        progress={0}
        onDownload={() => {}}
        onInstall={() => {}}
      />
    </MantineProvider>,
  );
  return onClose;
}

/**
 * The events start at a text inside the details and bubble up to the sheet. jsdom reports all
 * heights as 0, so the details never count as long and don't hold the drag back.
 */
function drag(distance: number) {
  const size = screen.getByText('15.2 MB');
  fireEvent.pointerDown(size, { clientY: 400 });
  fireEvent.pointerMove(size, { clientY: 400 + distance });
  fireEvent.pointerUp(size);
}

it('closes after a long drag, with the Escape key and with its button', () => {
  const onClose = showSheet(false);
  expect(screen.getByText('15.2 MB')).toBeTruthy();
  // The limit itself is not enough: 150 pixels leave the sheet open, and 151 close it.
  drag(150);
  expect(onClose).toHaveBeenCalledTimes(0);
  drag(151);
  expect(onClose).toHaveBeenCalledTimes(1);
  fireEvent.keyDown(screen.getByRole('dialog'), { key: 'Escape' });
  expect(onClose).toHaveBeenCalledTimes(2);
  fireEvent.click(screen.getByRole('button', { name: 'remind_me_later' }));
  expect(onClose).toHaveBeenCalledTimes(3);
});

it('cannot be closed if the update is mandatory', () => {
  const onClose = showSheet(true);
  drag(300);
  fireEvent.keyDown(screen.getByRole('dialog'), { key: 'Escape' });
  expect(onClose).not.toHaveBeenCalled();
  expect(screen.queryByRole('button', { name: 'remind_me_later' })).toBeNull();
  expect(screen.getByText('mandatory_update_badge')).toBeTruthy();
});
