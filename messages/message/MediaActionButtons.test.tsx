// @vitest-environment jsdom
import { createEvent, fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { blockAccidentalPresses } from '~/foundation/ui/accidentalPresses';
import { MediaActionButtons } from './MediaActionButtons';

test('a double click or a held key orders only one picture', () => {
  blockAccidentalPresses();
  const onPress = vi.fn();
  render(<MediaActionButtons buttons={['U1']} onPress={onPress} />);
  const button = screen.getByRole('button');
  const click = (detail: number, timeStamp: number) =>
    fireEvent(button, Object.defineProperty(createEvent.click(button, { detail }), 'timeStamp', { value: timeStamp }));
  click(1, 1000);
  click(2, 1150);
  expect(onPress).toHaveBeenCalledOnce();
  // A click by a key has `detail` 0, so only the time between two clicks shows that the second one is accidental.
  click(0, 1300);
  expect(onPress).toHaveBeenCalledOnce();
  click(0, 1600);
  expect(onPress).toHaveBeenCalledTimes(2);
  // Once the user has typed something, the next click is intended.
  fireEvent(document.body, new InputEvent('input', { bubbles: true, inputType: 'insertText' }));
  click(0, 1700);
  expect(onPress).toHaveBeenCalledTimes(3);
  const pressEnter = (repeat: boolean) => fireEvent.keyDown(button, { key: 'Enter', repeat });
  expect([pressEnter(false), pressEnter(true)]).toEqual([true, false]);
});
