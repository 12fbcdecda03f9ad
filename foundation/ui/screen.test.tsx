// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useAutoFocus } from './screen';

/**
 * Passes both props straight to the hook, so a rerender with a new `chat` changes the trigger, and
 * one with new `attachments` leaves the trigger as it was.
 */
function Composer({ chat, attachments }: { chat: string; attachments?: string }) {
  const inputRef = useAutoFocus<HTMLInputElement>(chat, attachments);
  return <input ref={inputRef} />;
}

// The address and the spied user agent outlive a test. Without the reset, `?source=iframe` would
// still be there for the tests that follow.
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
  window.history.replaceState(null, '', '/');
});

test.each([
  { where: 'on a desktop', userAgent: 'X11; Linux', query: '', isFocused: true },
  { where: 'on a phone', userAgent: 'iPhone; Mac OS', query: '', isFocused: false },
  { where: 'in a frame', userAgent: 'X11; Linux', query: '?source=iframe', isFocused: false },
])('a composer $where gets the focus when another chat opens: $isFocused', ({ userAgent, query, isFocused }) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent);
  window.history.replaceState(null, '', `/${query}`);

  const { rerender } = render(<Composer chat="1" />);
  const input = screen.getByRole('textbox');
  expect(document.activeElement === input).toBe(isFocused);
  // Without this the input would still have the focus from the first rendering, and the next check
  // would pass even if the hook did nothing.
  input.blur();
  rerender(<Composer chat="2" />);
  expect(document.activeElement === input).toBe(isFocused);
});

test.each([
  { place: 'a link', html: '<a href="/">Chat</a>', isFocused: true },
  { place: 'the file chooser', html: '<input type="file">', isFocused: true },
  { place: 'another text field', html: '<input>', isFocused: false },
  { place: 'a dialog', html: '<div role="dialog"><button>Close</button></div>', isFocused: false },
])('after a change of its attachments, a composer gets the focus from $place: $isFocused', ({ html, isFocused }) => {
  const { rerender } = render(<Composer chat="1" />);
  const input = screen.getByRole('textbox');
  const other = document.createElement('div');
  other.innerHTML = html;
  document.body.append(other);
  // The first match in the row's HTML gets the focus: the link, the input, or the button inside
  // the dialog.
  other.querySelector<HTMLElement>('a, input, button')?.focus();
  // The chat is still "1", so the hook counts this as the same trigger and first asks where the
  // user is.
  rerender(<Composer chat="1" attachments="cat.png" />);
  expect(document.activeElement === input).toBe(isFocused);
  // A new chat skips that question: the composer takes the focus even from the text field or the
  // dialog.
  rerender(<Composer chat="2" attachments="cat.png" />);
  expect(document.activeElement).toBe(input);
  // `cleanup` removes only what `render` has added. A text field left here would give the next row
  // two elements with the role `textbox`, and `getByRole` would throw.
  other.remove();
});
