// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { fitFieldHeight } from './composerField';
import { resetUndoHistory } from './undoHistory';

test('in browsers without field-sizing, only the beginning of a long draft is copied', () => {
  const box = document.createElement('div');
  const area = document.createElement('textarea');
  box.append(area);
  const copyOf = (length: number) => {
    area.value = 'a'.repeat(length);
    fitFieldHeight(area);
    return box.dataset.text?.length;
  };
  expect(copyOf(100)).toBe(100);
  // Both lengths exceed the limit of 4000 characters, so the copies are equally long, whatever the
  // exact limit is.
  expect(copyOf(100_000)).toBe(copyOf(10_000));
});

test('an empty field loses the height that the user has dragged it to', () => {
  const area = document.createElement('textarea');
  area.style.height = '300px';
  fitFieldHeight(area);
  expect(area.style.height).toBe('');
});

test('Ctrl+Z leaves the caret before an emoji, not within it', () => {
  const area = document.createElement('textarea');
  area.value = '😀';
  resetUndoHistory(area);
  // Setting `value` fires no event, so the change is recorded only when undo starts. Both emojis
  // begin with the same surrogate half: the comparison stops at index 1 and steps back to 0, where
  // the caret ends up.
  area.value = '😁😀';
  area.dispatchEvent(new KeyboardEvent('keydown', { key: 'z', ctrlKey: true }));
  expect([area.value, area.selectionStart]).toEqual(['😀', 0]);
});
