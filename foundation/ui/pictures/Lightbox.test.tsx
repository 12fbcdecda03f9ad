// @vitest-environment jsdom
import { MantineProvider } from '@mantine/core';
import { fireEvent, render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { AppModal } from '../controls/AppModal';
import { BottomSheet } from '../controls/BottomSheet';
import { Lightbox } from './Lightbox';

/**
 * The event starts at the body and bubbles up to the window, where `Lightbox` listens for the
 * arrow keys.
 */
const press = (key: string) => fireEvent.keyDown(document.body, { key });

test('only the topmost lightbox reacts to the keyboard', () => {
  const done: string[] = [];
  const steps = { onNext: () => done.push('next') };
  const stages = (isUpperOpen: boolean) => (
    <MantineProvider env="test">
      <Lightbox isOpen onClose={() => done.push('lower')} label="Picture" steps={steps}>
        Picture
      </Lightbox>
      <Lightbox isOpen={isUpperOpen} onClose={() => done.push('upper')} label="Original">
        Original
      </Lightbox>
    </MantineProvider>
  );
  // The upper lightbox opens in a second render, so that it comes after the lower one.
  const { rerender } = render(stages(false));
  press('ArrowRight');
  rerender(stages(true));
  // Must add nothing: the lower lightbox has `steps` but is covered, and the upper one has none.
  press('ArrowRight');
  press('Escape');
  // 'next' comes from the first arrow key and 'upper' from Escape. A second 'next' would mean that
  // the covered lightbox still listens.
  expect(done).toEqual(['next', 'upper']);
});

test('Escape closes a dialog over a bottom sheet, but not the sheet', () => {
  const closed: string[] = [];
  const dialogs = (isUpperOpen: boolean) => (
    <MantineProvider env="test">
      <BottomSheet isOpen onClose={() => closed.push('sheet')} title="Settings">
        Settings
      </BottomSheet>
      <AppModal isOpen={isUpperOpen} onClose={() => closed.push('dialog')} title="Models" />
    </MantineProvider>
  );
  const { rerender } = render(dialogs(false));
  rerender(dialogs(true));
  press('Escape');
  // One key press closes one layer, so 'sheet' must not appear here.
  expect(closed).toEqual(['dialog']);
});
