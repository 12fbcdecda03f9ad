// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { removeDocument, setAttachmentsIfNone } from '~/attachments/attachments';
import { fakeService } from '~/foundation/http/testing/fakeService';
import { currentChat, useCurrentChat } from '../openedChat';
import { OLD_CHAT } from '../testing/oldChatFixture';
import { closePage, openPage, settle, visitChat } from '../testing/pageFixture';
import { useCostHint } from './useCostHint';

afterEach(closePage);

test('a question is priced with its document, and again when the document is removed', async () => {
  const { sent } = fakeService();
  // The hook prices a document by itself only while this setting is on.
  openPage({ chats: [OLD_CHAT], settings: { isShowContextLengthInfo: true } });
  await visitChat(5);
  const { key } = currentChat();
  const document = { fileId: '1', text: 'Words', textId: 'words', name: 'a', format: 'TXT' };
  // Attached before the hook renders, so its first effect already asks for the price of the
  // document alone.
  setAttachmentsIfNone(key, { document });
  const { result } = renderHook(() => useCostHint(useCurrentChat(), key));
  const { refreshKey, requestCost } = result.current;
  await act(async () => requestCost('Sum it up'));
  act(() => removeDocument(key));
  // The key contains the document's `textId`, so removing the document changes it.
  expect(result.current.refreshKey).not.toBe(refreshKey);
  // Taken from `result.current` again, because the earlier `requestCost` still holds the removed
  // document.
  await act(async () => result.current.requestCost('Sum it up'));
  await settle();
  const texts = sent('POST /message/context/calculate').map(({ text }) => text);
  // The first text comes from the effect, the other two from the calls above.
  expect(texts).toEqual(['Words', 'Sum it up Words', 'Sum it up']);
});
