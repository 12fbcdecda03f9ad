// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import PreviewFrame from './PreviewFrame';

it('gives a field that the user presses the focus, though the page has taken it back unheard', () => {
  render(
    <>
      <textarea />
      <PreviewFrame html="<p>Page</p>" />
    </>,
  );
  const frame = () => screen.getByTitle('HTML Preview');
  frame().focus();
  fireEvent.mouseUp(document.body);
  expect(frame().getAttribute('sandbox')).toBe('allow-scripts');

  const field = screen.getByRole('textbox');
  fireEvent.mouseDown(field);
  fireEvent.mouseUp(field);
  expect(document.activeElement).toBe(field);
  expect(frame().getAttribute('sandbox')).toBe('');
});
