// For tests: the address and the stores of a chat page, without its components. The test controls the clock.
import { act, cleanup, render } from '@testing-library/react';
import { createBrowserRouter, RouterProvider } from 'react-router';
import { vi } from 'vitest';
import { attachmentStore } from '~/attachments/attachments';
import type { UserRecord } from '~/foundation/api/types';
import { AddressWriter } from '~/foundation/shell/address/address';
import { userStore } from '~/foundation/shell/user';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { countdownStore } from '~/foundation/ui/toasts/undoCountdown';
import { draftStore } from '~/messages/composer/composerDraft';
import { openChat } from '../chatAddress';
import { chatStore } from '../chatStore';
import { initializeChats } from '../list/receiveChats';
import { currentChat, syncAddressWithChat } from '../openedChat';
import { questionsUnderWayStore } from '../questions/questionsUnderWay';
import type { ServerChat, ServerFolder } from '../types';

interface Page {
  chats?: ServerChat[];
  folders?: ServerFolder[];
  settings?: UserRecord['settings'];
}

let stopFollowing = () => {};

/** Opens a page and sets the fake clock to the real time. A test can call this again to open a second page. */
export function openPage({ chats = [], folders = [], settings }: Page): void {
  vi.useFakeTimers();
  window.history.replaceState(null, '', '/chat');
  render(<RouterProvider router={createBrowserRouter([{ path: '*', element: <AddressWriter /> }])} />);
  userStore.setState({ user: { id: 1, currentChatModelWeb: 'gpt-5', settings } as UserRecord });
  chatStore.setState({ chats: new Map(), newChats: new Map() });
  countdownStore.setState({ running: [] });
  initializeChats({ chats, folders });
  draftStore.setState({ texts: {}, prefilled: {} });
  questionsUnderWayStore.setState({}, true);
  attachmentStore.setState({}, true);
  toastStore.setState({ shown: [] });
  stopFollowing = syncAddressWithChat();
}

export function closePage(): void {
  stopFollowing();
  cleanup();
  vi.useRealTimers();
}

/** Waits until requests have settled and the given time has passed. */
export async function settle(milliseconds = 0): Promise<void> {
  await act(() => vi.advanceTimersByTimeAsync(milliseconds));
}

export async function visitChat(chatId: number, folderId = 0): Promise<void> {
  act(() => openChat({ chatId, folderId }));
  await settle();
}

/** `shownTexts` returns the messages of the open chat, `unsentTexts` the drafts of all chats. */
export const shownTexts = () => currentChat().messages.map(({ text }) => text);
export const unsentTexts = () => Object.values(draftStore.getState().texts).filter(Boolean);

export const questionAt = (index: number) => {
  const message = currentChat().messages[index];
  if (!message) throw new Error(`No message ${index}`);
  return message;
};
