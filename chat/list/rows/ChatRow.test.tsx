// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { nativeBridge, setNativeBridge } from '~/foundation/native/nativeBridge';
import { createFakeBridge } from '~/foundation/native/testing/fakeBridge';
import { renameChat } from '../../changes/chatChanges';
import { deleteChats } from '../../changes/deleteChats';
import { openChat } from '../../chatAddress';
import { shareChatRequest } from '../../chatApi';
import { chatStore } from '../../chatStore';
import { normalizeChat } from '../../normalize';
import type { Chat } from '../../types';
import { ChatMenu } from '../ChatMenu';
import { deleteChecked } from '../listActions';
import { listState, startSelecting, toggleAllChecked, toggleChecked } from '../listActivity';
import { shareChatLink } from '../shareChatLink';
import { ChatRow } from './ChatRow';

// The mocked modules record calls and reach no service. Of chatAddress just openChat is replaced,
// because the row needs the real chatHref for its link.
vi.mock('../../chatApi');
vi.mock('../../changes/chatChanges');
vi.mock('../../changes/deleteChats');
vi.mock('../../chatAddress', async (original) => ({ ...(await original<object>()), openChat: vi.fn() }));

const chat: Chat = normalizeChat({ id: 5, title: 'Tea', model: 'm' });
/**
 * Kept so that afterEach can put it back after a test has set a fake bridge.
 */
const browser = nativeBridge();

/**
 * The chat goes into the store as well as into the props, under the key that normalizeChat derives
 * from id 5. ChatMenu stands beside the row because the entry for renaming is in the menu, not in
 * the row.
 */
const showRow = (changes: Partial<Chat> = {}) => {
  const shown = { ...chat, ...changes };
  chatStore.setState({ chats: new Map([['5', shown]]) });
  return render(
    <>
      <ChatRow chat={shown} filter="all" isCurrent={false} />
      <ChatMenu />
    </>,
  );
};

beforeEach(() => {
  // jsdom has no popovers.
  HTMLElement.prototype.showPopover = () => {};
  HTMLElement.prototype.hidePopover = () => {};
});

// The list's state outlives a test, so it is set back here. The second argument, true, replaces
// the state instead of merging into it. Rows are unmounted first, so that they do not render again
// for the reset.
afterEach(() => {
  cleanup();
  vi.resetAllMocks();
  setNativeBridge(browser);
  listState.setState(listState.getInitialState(), true);
});

test('a click opens the chat on this page, and a click with Ctrl is left to the browser', () => {
  showRow();
  const link = screen.getByRole('link');
  // fireEvent returns false if a handler called preventDefault. True therefore means that the
  // browser still follows the link itself.
  expect(fireEvent.click(link, { ctrlKey: true })).toBe(true);
  expect(openChat).not.toHaveBeenCalled();
  expect(fireEvent.click(link)).toBe(false);
  expect(openChat).toHaveBeenCalledWith({ chatId: 5, folderId: 0 });
});

test('a chat can be renamed in its row, but not to an empty title', () => {
  showRow();
  fireEvent.click(screen.getByRole('button', { name: 'actions' }));
  fireEvent.click(screen.getByText('rename'));
  const field = screen.getByRole('textbox');
  fireEvent.change(field, { target: { value: '  ' } });
  fireEvent.submit(field);
  expect(renameChat).not.toHaveBeenCalled();
  // Trimming serves just to recognise an empty title. What is saved is the text as typed, so the
  // leading space is expected in the call below.
  fireEvent.change(field, { target: { value: ' Green tea' } });
  fireEvent.submit(field);
  expect(renameChat).toHaveBeenCalledWith('5', ' Green tea');
  expect(screen.queryByRole('textbox')).toBeNull();
});

test('saving an unchanged title does not overwrite the title from another device', () => {
  const { rerender } = showRow();
  fireEvent.click(screen.getByRole('button', { name: 'actions' }));
  fireEvent.click(screen.getByText('rename'));
  // Nothing was typed, so the field falls back on the title it is given. Draft and title are then
  // both 'Coffee', and submitting finds no difference to save.
  rerender(<ChatRow chat={{ ...chat, title: 'Coffee' }} filter="all" isCurrent={false} />);
  fireEvent.submit(screen.getByRole('textbox'));
  expect(renameChat).not.toHaveBeenCalled();
});

test('a typed title is kept when another chat is renamed, and when its row scrolls out of sight', () => {
  const showRows = (ids: number[]) => {
    const chats = ids.map((id): Chat => normalizeChat({ id, title: `Tea ${id}`, model: 'm' }));
    chatStore.setState({ chats: new Map(chats.map((chat) => [chat.key, chat])) });
    return render(
      <>
        {chats.map((chat) => (
          <ChatRow key={chat.key} chat={chat} filter="all" isCurrent={false} />
        ))}
        <ChatMenu />
      </>,
    );
  };
  const names = () => screen.getAllByRole('textbox').map((field) => (field as HTMLInputElement).value);
  // A row that is being renamed has no button for actions. The first such button therefore belongs
  // to chat 5 on the first call and to chat 6 on the second.
  const rename = () => {
    fireEvent.click(screen.getAllByRole('button', { name: 'actions' })[0] as HTMLElement);
    fireEvent.click(screen.getByText('rename'));
  };

  showRows([5, 6]);
  rename();
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'Green tea' } });
  rename();
  expect(names()).toEqual(['Green tea', 'Tea 6']);
  expect(document.activeElement).toBe(screen.getByDisplayValue('Tea 6'));

  // Unmounting stands for scrolling out of sight: the fields go, but the typed titles stay in
  // listState. Each field cleared titleFocusKey when it took the focus, so the fields created next
  // leave the focus alone.
  cleanup();
  listState.setState({ menu: null });
  showRows([5, 6]);
  expect(names()).toEqual(['Green tea', 'Tea 6']);
  // When the list is shown again, the field for renaming must not take the focus, because the user may be writing
  // somewhere else.
  expect(document.activeElement).toBe(document.body);
  // The second field is that of chat 6. Escape drops its title alone, and the draft of chat 5
  // stays.
  fireEvent.keyDown(screen.getAllByRole('textbox')[1] as HTMLElement, { key: 'Escape' });
  expect(names()).toEqual(['Green tea']);
});

test('a chat has no actions until the first words of its answer', () => {
  showRow({ send: { ...chat.send, isAwaitingAnswer: true } });
  expect(screen.queryAllByRole('button')).toEqual([]);
});

test('all selected chats are deleted together', () => {
  // Starting from '2', toggling all three while some are unchecked checks the rest instead of
  // clearing them. Toggling '1' then takes it out again, which leaves '2' and '3'.
  startSelecting();
  toggleChecked('2');
  toggleAllChecked(['1', '2', '3']);
  toggleChecked('1');
  deleteChecked();
  expect(deleteChats).toHaveBeenCalledWith(['2', '3']);
  expect(listState.getState().isSelecting).toBe(false);
});

// Each case gives the error with which the phone's dialog rejects and the kind of dialog expected
// afterwards, where null stands for none.
test.each([
  ['shows no message when the user closes the phone’s share dialog', 'Share canceled', null],
  ['shows the link when the phone’s share dialog fails', 'No application', 'share'],
])('sharing %s', async (_, message, dialog) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.mocked(shareChatRequest).mockResolvedValue({ token: 't' });
  // The fake bridge is spread first, so that its own share function gives way to the failing one.
  setNativeBridge({ ...createFakeBridge(), share: () => Promise.reject(new Error(message)) });
  await shareChatLink(chat);
  expect(listState.getState().dialog?.kind ?? null).toBe(dialog);
});
