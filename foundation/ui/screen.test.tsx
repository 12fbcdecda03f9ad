// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useAutoFocus } from './screen';

function Composer({ chat }: { chat: string }) {
  const inputRef = useAutoFocus<HTMLInputElement>(chat);
  return <input ref={inputRef} />;
}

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
  input.blur();
  rerender(<Composer chat="2" />);
  expect(document.activeElement === input).toBe(isFocused);
});
