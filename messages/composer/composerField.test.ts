// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { fitField } from './composerField';

test('where the field must be stretched by a copy, a long draft is no more work than a shorter one', () => {
  const box = document.createElement('div');
  const area = document.createElement('textarea');
  box.append(area);
  const copyOf = (length: number) => {
    area.value = 'a'.repeat(length);
    fitField(area);
    return box.dataset.text?.length;
  };
  expect(copyOf(100)).toBe(100);
  expect(copyOf(100_000)).toBe(copyOf(10_000));
});
