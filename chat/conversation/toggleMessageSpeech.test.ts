// @vitest-environment jsdom
import { renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { readAloudStore, stopReading } from '~/voice/readAloud';
import { findChat, updateSendState } from '../chatStore';
import { closePage, openPage, settle } from '../testing/pageFixture';
import type { ServerMessage } from '../types';
import { useConversationActions } from './useConversationActions';

/**
 * Checks when reading aloud starts and stops, through the hook that the chat window uses. Each
 * window remembers the message it was last asked to read, and stops only this one when it closes
 * or shows another chat.
 */
const spoken: ServerMessage = {
  id: 70,
  text: 'Hello',
  type: 'user',
  file: { type: 'SPEECH', name: 'voice.ogg', uploadUrl: 'https://media.example/voice.ogg' },
};

/**
 * Replaces the audio element, as jsdom can't play sound. It never reports an end, so reading lasts
 * until something stops it.
 */
class Sound extends EventTarget {
  load() {}
  play = async () => {};
  pause() {}
  removeAttribute() {}
}

beforeEach(() => {
  vi.stubGlobal('Audio', Sound);
  // The messages get the ids 70 and 80. With equal ids, leaving one chat would also stop the
  // other's message.
  openPage({
    chats: [7, 8].map((id) => ({ id, title: 'Chat', model: 'gpt-5', messages: [{ ...spoken, id: id * 10 }] })),
  });
});
afterEach(() => {
  stopReading();
  closePage();
});

const openWindow = (key: string) => {
  const { result, rerender, unmount } = renderHook(useConversationActions, { initialProps: key });
  const message = () => findChat(key)?.messages[0];
  const press = async () => {
    const pressed = message();
    if (pressed) result.current.actions.onToggleSpeech?.(pressed);
    await settle();
  };
  return { close: unmount, press, change: rerender };
};
const isHeard = () => readAloudStore.getState().speakingMessageId !== undefined;

test('a press stops reading aloud, even while an answer is awaited', async () => {
  const { press } = openWindow('7');
  await press();
  expect(isHeard()).toBe(true);
  // `toggleMessageSpeech` ignores a press in a busy chat unless something is being read, so this
  // press can only stop.
  updateSendState('7', { isAwaitingAnswer: true });
  await press();
  expect(isHeard()).toBe(false);
});

test.each(['closes', 'gives way to another one'])('a chat that %s only stops reading its own message', async (end) => {
  const [one, other] = [openWindow('7'), openWindow('8')];
  const leave = (chat: typeof one) => (end === 'closes' ? chat.close() : chat.change('9'));
  await one.press();
  // Nothing was pressed in this window, so it has no message to stop.
  leave(other);
  expect(isHeard()).toBe(true);
  leave(one);
  expect(isHeard()).toBe(false);
});
