// @vitest-environment jsdom
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { UndoCountdownToasts } from './UndoCountdownToasts';
import { startUndoCountdown } from './undoCountdown';

test('Ctrl+Z undoes one deletion after the other, but not while the user types in a text field', () => {
  const undone: string[] = [];
  render(
    <>
      <textarea />
      <UndoCountdownToasts />
    </>,
  );
  act(() => {
    for (const label of ['first', 'second', 'third']) {
      startUndoCountdown({ label, onUndo: () => undone.push(label), onEnd: () => {} });
    }
  });
  const field = screen.getByRole('textbox');
  const press = (target: Element, key: string) => fireEvent.keyDown(target, { key, code: 'KeyZ', ctrlKey: true });

  // The user hasn't typed in this field yet, so Ctrl+Z undoes the last deletion here, too.
  press(field, 'z');
  // The same key on a Russian keyboard.
  press(document.body, 'я');
  expect(undone).toEqual(['third', 'second']);

  fireEvent.input(field);
  press(field, 'z');
  expect(undone).toEqual(['third', 'second']);
  press(document.body, 'z');
  expect(undone).toEqual(['third', 'second', 'first']);
});
