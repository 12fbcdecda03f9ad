// @vitest-environment jsdom
import { MantineProvider } from '@mantine/core';
import { fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { HttpError } from '~/foundation/http/httpError';
import { ChatView } from './ChatView';
import type { ChatViewProps } from './chatViewProps';
import type { ChatMessage } from './types';

/**
 * The tests share these two messages, so they change copies made with spread and leave the
 * originals alone. The object itself matters too: the redraw test passes the same `question`
 * again, so only the answer counts as changed.
 */
const question: ChatMessage = { id: 'q', messageId: 1, text: 'Why is the sky blue?', isAssistant: false, label: 'Ann' };
const answer: ChatMessage = { id: 'a', messageId: 2, text: 'Because of the air.', isAssistant: true, label: 'Tavrin' };

// jsdom computes no layout and lacks these browser functions, so empty ones take their place. The
// observers never call back, so nothing in these tests may wait for a size or visibility report.
beforeEach(() => {
  class Observer {
    observe() {}
    disconnect() {}
  }
  vi.stubGlobal('ResizeObserver', Observer);
  vi.stubGlobal('IntersectionObserver', Observer);
  vi.stubGlobal('CSS', { supports: () => true });
  Element.prototype.scrollTo = () => {};
  Element.prototype.scrollIntoView = () => {};
});

/**
 * Returns the element without rendering it, so that a test can hand it to both `render` and
 * `rerender`. The given props come last and replace the defaults.
 */
const draw = (props: Partial<ChatViewProps>) => (
  <MantineProvider>
    <ChatView messages={[question, answer]} isLoading={false} onSubmit={() => {}} {...props} />
  </MantineProvider>
);

/**
 * Clicks the element at `place`, counted from 0 in document order, so 1 means the button of the
 * second message.
 */
const press = (testId: string, place = 0) => {
  const found = document.querySelectorAll(`[data-test-id="${testId}"]`)[place];
  if (!found) throw new Error(`There is no ${testId}.`);
  fireEvent.click(found);
};

it('deletes a message only after the second press, and the user can cancel', () => {
  const onDelete = vi.fn();
  const onCancelDelete = vi.fn();
  const actions = { onDelete, onCancelDelete };
  const { rerender } = render(draw({ actions }));
  press('message_delete');
  expect(onDelete).toHaveBeenLastCalledWith(question);

  // The view doesn't mark messages itself. The test plays the part of the owner, which answers the
  // first press by passing marked messages back.
  const marked = [question, answer].map((message) => ({ ...message, isMarkedToDelete: true }));
  rerender(draw({ actions, messages: marked }));
  expect(document.querySelector('[data-test-id="message_copy"]')).toBeNull();
  press('message_delete_confirm', 1);
  expect(onDelete).toHaveBeenLastCalledWith(marked[1]);
  press('message_delete_cancel');
  expect(onCancelDelete).toHaveBeenCalledWith(marked[0]);
});

it('moves the focus of a deleted message to the composer of its own chat', () => {
  // The draft key doubles as the placeholder, so the test can find each composer by its key.
  const composerOf = (draftKey: string) => ({ placeholder: draftKey, onSubmit() {}, isBusy: false, draftKey });
  const views = (messages: ChatMessage[]) => (
    <>
      {draw({ messages, composer: composerOf('one') })}
      {draw({ composer: composerOf('other') })}
    </>
  );
  const { rerender } = render(views([question]));
  document.querySelector<HTMLElement>('[data-test-id="message_copy"]')?.focus();
  // Removing the focused copy button would otherwise leave the focus on the page's body.
  rerender(views([]));
  expect(document.activeElement).toBe(screen.getByPlaceholderText('one'));
});

it('draws only the growing answer again, not the other messages', () => {
  const drawn: string[] = [];
  const kindOf = ({ id }: ChatMessage) => {
    drawn.push(id);
    return 'text' as const;
  };
  // `actions` and `kindOf` must stay the same objects across the draws, or the memoized common
  // props change and the question is drawn again.
  const actions = { onDelete: () => {} };
  const { rerender } = render(draw({ kindOf, actions, isStreamRunning: true }));
  const isDisabled = () => document.querySelector('[data-test-id="message_delete"]')?.hasAttribute('disabled');
  expect(isDisabled()).toBe(true);
  drawn.length = 0;
  const grown = { ...answer, text: 'Because of' };
  rerender(draw({ kindOf, actions, isStreamRunning: true, messages: [question, grown] }));
  rerender(draw({ kindOf, actions, messages: [question, grown] }));
  expect(isDisabled()).toBe(false);
  // The first draw of the answer comes from its new text, the second from the end of the stream.
  // The question's delete button is enabled without another `kindOf` call for the question.
  expect(drawn).toEqual(['a', 'a']);
});

it('sends the question of a failed answer again', () => {
  const onRepeat = vi.fn();
  const failed: ChatMessage = { ...answer, id: 'f', text: 'Lost', error: new HttpError(500, {}) };
  render(draw({ messages: [question, answer, failed], actions: { onRepeat } }));
  press('error_repeat');
  // The search for the question goes back past the successful answer that stands in between.
  expect(onRepeat).toHaveBeenCalledWith(question.text);
});

it('creates a new list for each chat', () => {
  const { rerender } = render(draw({ chatKey: 'one' }));
  // Takes the first message, the question, which is in both lists of chat "one". Its element must
  // survive a change of messages, but not a change of `chatKey`.
  const [drawn] = document.querySelectorAll('[data-message-id]');
  rerender(draw({ chatKey: 'one', messages: [question] }));
  expect(document.querySelector('[data-message-id]')).toBe(drawn);
  rerender(draw({ chatKey: 'other' }));
  expect(drawn?.isConnected).toBe(false);
});
