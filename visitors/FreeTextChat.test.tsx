// @vitest-environment jsdom
import { MantineProvider } from '@mantine/core';
import { fireEvent, render } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { afterEach, expect, test, vi } from 'vitest';
import { HttpError } from '~/foundation/http/httpError';
import { setAnalyticsClient } from '~/foundation/shell/analytics/analyticsClient';
import { FreeTextChat } from './FreeTextChat';
import { addFreeChatMessage, freeChatStore } from './freeChatStore';
import { askFreeQuestion } from './visitorApi';

// Vitest hoists this call above the imports, so `FreeTextChat` gets the mocked `askFreeQuestion`
// too and no question reaches the network.
vi.mock('./visitorApi', () => ({ askFreeQuestion: vi.fn() }));

// The analytics client outlives a test, so it is removed here. Otherwise a later test would still
// report to this `capture`.
afterEach(() => setAnalyticsClient(null));

test('a question that is sent again is reported, without the campaign that has brought the visitor', async () => {
  class Observer {
    observe() {}
    disconnect() {}
  }
  vi.stubGlobal('ResizeObserver', Observer);
  vi.stubGlobal('IntersectionObserver', Observer);
  vi.stubGlobal('CSS', { supports: () => true });
  Element.prototype.scrollTo = () => {};
  const capture = vi.fn();
  setAnalyticsClient({ capture, identify() {}, captureException() {}, reset() {} });
  vi.mocked(askFreeQuestion).mockResolvedValue('It scatters.');
  addFreeChatMessage({ id: 'q', text: 'Why is the sky blue?', isAssistant: false, label: 'Anonymous' });
  // The store is filled directly with an unanswered question and an error, so the test starts
  // where the chat offers to repeat.
  freeChatStore.setState({ error: new HttpError(500, {}) });

  const { getByText } = render(
    <MemoryRouter initialEntries={['/free-chat?utm_source=ads&utm_campaign=spring']}>
      <MantineProvider>
        <FreeTextChat />
      </MantineProvider>
    </MemoryRouter>,
  );
  fireEvent.click(getByText('repeat'));
  await vi.waitFor(() => expect(capture).toHaveBeenCalledTimes(1));
  // The address above contains `ads` and `spring`, yet both campaign properties must arrive as
  // null.
  const properties = { type: 'answer', count: 'free', utm_source: null, utm_campaign: null };
  expect(capture).toHaveBeenCalledWith('Message Sent', expect.objectContaining(properties));
});
