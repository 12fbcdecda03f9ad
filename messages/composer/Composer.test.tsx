// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { nativeBridge, setNativeBridge } from '~/foundation/native/nativeBridge';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import type { ComposerProps, CostHint } from '../chatViewProps';
import { Composer } from './Composer';
import { COST_REQUEST_DELAY_MS } from './ComposerHints';
import { draftStore, insertPrompt, prependToDraft } from './composerDraft';
import { MessageEditor } from './MessageEditor';

// The factory replaces the whole module, so the real menu and its imports aren't loaded here.
vi.mock('./InputOptionsMenu', () => ({ InputOptionsMenu: () => null }));

const onSubmit = vi.fn<(text: string) => void>();

/**
 * The tests below pass the draft key "a" to `prependToDraft`, so this default must stay the same
 * as theirs.
 */
const composer = (props: Partial<ComposerProps> = {}) => (
  <Composer placeholder="Ask" onSubmit={onSubmit} isBusy={false} focusKey="1" draftKey="a" {...props} />
);

const field = () => screen.getByPlaceholderText<HTMLTextAreaElement>('Ask');
/**
 * Setting the value and sending an input event together makes `updateDraft` write the draft, as
 * real typing does.
 */
const type = (value: string) => fireEvent.input(field(), { target: { value } });
const press = (options: object = {}) => fireEvent.keyDown(field(), { key: 'Enter', ...options });

// The drafts and toasts live in stores outside the components, so they would leak into the next
// test. The composer is unmounted first, so that it no longer listens when the drafts are cleared.
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
  vi.useRealTimers();
  onSubmit.mockReset();
  draftStore.setState({ texts: {}, prefilled: {} });
  toastStore.setState({ shown: [] });
});

test('Enter sends the text and empties the field at once', () => {
  render(composer());
  type('Hello');
  press();
  expect(onSubmit.mock.calls).toEqual([['Hello']]);
  expect(field().value).toBe('');
});

test.each([
  ['Shift+Enter', { shiftKey: true }, ''],
  ['Enter that ends a composition', { isComposing: true }, ''],
  ['Enter that Safari reports after a composition', { keyCode: 229 }, ''],
  ['Enter on a phone', {}, 'Mozilla/5.0 (iPhone)'],
])('%s does not send', (_name, key, userAgent) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent);
  render(composer());
  type('Hello');
  // `fireEvent` returns false if a handler has called `preventDefault`. True means that the
  // browser still handles the key itself, for example by adding a new line.
  expect(press(key)).toBe(true);
  expect(onSubmit).not.toHaveBeenCalled();
  expect(field().value).toBe('Hello');
});

test('Escape that ends a composition does not cancel the edit of a message', () => {
  const onCancel = vi.fn();
  render(<MessageEditor draftKey="a" isBusy={false} onSubmit={onSubmit} onCancel={onCancel} />);
  const leave = (options?: object) => fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Escape', ...options });
  leave({ isComposing: true });
  expect(onCancel).not.toHaveBeenCalled();
  // The same editor gets a plain Escape, which proves that only the composition held the first one
  // back.
  leave();
  expect(onCancel).toHaveBeenCalledOnce();
});

test('the phone app notices text that the keyboard has written without an event', () => {
  // The fake clock must be in place before the render, because the composer starts its interval
  // while it mounts.
  vi.useFakeTimers();
  const browser = nativeBridge();
  setNativeBridge({ ...browser, isNative: true });
  render(composer());
  // The platform is read only when the effect runs, so the bridge can be put back now and the
  // interval goes on.
  setNativeBridge(browser);
  // No event is sent here, so only the interval can bring this text into the draft.
  field().value = 'Hello';
  act(() => vi.advanceTimersByTime(100));
  expect(screen.getByRole('button').hasAttribute('inert')).toBe(false);
  field().style.height = '300px';
  field().value = '';
  act(() => vi.advanceTimersByTime(100));
  expect(field().style.height).toBe('');
});

test('a busy chat sends nothing and keeps the text', () => {
  render(composer({ isBusy: true }));
  type('Hello');
  press();
  expect(onSubmit).not.toHaveBeenCalled();
  expect(field().value).toBe('Hello');
  expect(toastStore.getState().shown).toMatchObject([{ status: 'loading' }]);
  toastStore.setState({ shown: [] });
  type('');
  // The field is empty now. A held key does nothing, but a new press shows the toast again,
  // because `send` checks `isBusy` before it looks at the text.
  press({ repeat: true });
  expect(toastStore.getState().shown).toEqual([]);
  press();
  expect(toastStore.getState().shown).toMatchObject([{ status: 'loading' }]);
});

test('a text of spaces is sent only with attached files', () => {
  const { rerender } = render(composer());
  type(' ');
  press();
  expect(onSubmit).not.toHaveBeenCalled();
  rerender(composer({ hasAttachments: true, attachments: 'a.png' }));
  press();
  expect(onSubmit).toHaveBeenCalledTimes(1);
});

test('a text that comes back appears only after the input method has finished its word', () => {
  render(composer());
  fireEvent.compositionStart(field());
  type('ni');
  // The draft becomes "First\nni". It still ends with the field's "ni", so "First\n" waits in
  // `textAbove`, and later input is written to the draft behind it.
  act(() => prependToDraft('First', 'a'));
  expect(field().value).toBe('ni');
  type('你');
  fireEvent.compositionEnd(field());
  expect(field().value).toBe('First\n你');
});

test('a text that could not be sent comes back above what was typed since, and the selection stays', () => {
  // The text comes back while `onSubmit` is still running. It survives only because `send` empties
  // the draft before that call.
  onSubmit.mockImplementation((text) => prependToDraft(text, 'a'));
  render(composer());
  type('First');
  press();
  expect(field().value).toBe('First');

  onSubmit.mockReset();
  press();
  type('Second');
  field().focus();
  // This selects "Sec" at 0 to 3. After "First\n" is added above, the same letters are at 6 to 9,
  // so the selection has to move with them.
  field().setSelectionRange(0, 3);
  act(() => prependToDraft('First', 'a'));
  const { value, selectionStart, selectionEnd } = field();
  expect([value, value.slice(selectionStart, selectionEnd)]).toEqual(['First\nSecond', 'Sec']);
});

test('each chat keeps its own unsent text', () => {
  const { rerender, unmount } = render(composer());
  type('For a');
  rerender(composer({ draftKey: 'b' }));
  expect(field().value).toBe('');
  type('For b');
  // The shown composer has the key "b", so this changes only the stored draft of "a", which
  // appears when a composer with that key is mounted again.
  act(() => prependToDraft('Failed in a', 'a'));
  expect(field().value).toBe('For b');
  unmount();
  render(composer());
  expect(field().value).toBe('Failed in a\nFor a');
});

test('another offered text replaces an offered one, but never what the user has typed', () => {
  const { rerender } = render(composer({ draft: 'One' }));
  rerender(composer({ draft: 'Two' }));
  expect(field().value).toBe('Two');
  type('Two and mine');
  rerender(composer({ draft: 'Three' }));
  expect(field().value).toBe('Two and mine');
  act(() => insertPrompt('Four'));
  expect(field().value).toBe('Four\nTwo and mine');
});

test('the cost is requested once, two seconds after the last letter, and not for a very short text', () => {
  vi.useFakeTimers();
  const onAsk = vi.fn();
  const costHint: CostHint = { isLoading: false, isShown: true, onHide: () => {}, requestCost: onAsk };
  const { rerender } = render(composer({ costHint }));
  type('ab');
  vi.advanceTimersByTime(COST_REQUEST_DELAY_MS * 2);
  expect(onAsk).not.toHaveBeenCalled();
  type('abc');
  // One millisecond before the request is due, another letter starts the wait again, so "abc" is
  // never requested.
  vi.advanceTimersByTime(COST_REQUEST_DELAY_MS - 1);
  type('abcd');
  vi.advanceTimersByTime(COST_REQUEST_DELAY_MS);
  expect(onAsk.mock.calls).toEqual([['abcd']]);
  // Another model has another price, which is requested at once.
  rerender(composer({ costHint: { ...costHint, refreshKey: 'other model' } }));
  expect(onAsk.mock.calls).toEqual([['abcd'], ['abcd']]);
  type('abcde');
  // The user has hidden the cost, so it must not be requested any more.
  rerender(composer({ costHint: { ...costHint, isShown: false } }));
  type('abcdef');
  vi.advanceTimersByTime(COST_REQUEST_DELAY_MS);
  // Neither the wait that "abcde" had started nor the later input leads to a third request.
  expect(onAsk).toHaveBeenCalledTimes(2);
});
