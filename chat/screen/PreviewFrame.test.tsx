// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import PreviewFrame from './PreviewFrame';

it('returns the focus to the field that the user has pressed, even if the page has taken it back without an event', () => {
  render(
    <>
      <textarea />
      <PreviewFrame html="<p>Page</p>" />
    </>,
  );
  // Looks the frame up anew each time, because its key is the sandbox value: stopping the scripts
  // mounts another iframe.
  const frame = () => screen.getByTitle('HTML Preview');
  frame().focus();
  fireEvent.mouseUp(document.body);
  expect(frame().getAttribute('sandbox')).toBe('allow-scripts');

  const field = screen.getByRole('textbox');
  // These events don't move the focus, so the frame still holds it when `mouseup` finds the field
  // noted by `mousedown`.
  fireEvent.mouseDown(field);
  fireEvent.mouseUp(field);
  expect(document.activeElement).toBe(field);
  expect(frame().getAttribute('sandbox')).toBe('');
});
