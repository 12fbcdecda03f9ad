import { expect, test, vi } from 'vitest';
import * as service from './promptApi';
import { createPrompt, loadPrompts, promptStore } from './promptStore';

vi.mock('./promptApi');

test('a new prompt joins the others, also when they come after it', async () => {
  const texts = () => promptStore.getState().prompts.map(({ text }) => text);
  vi.mocked(service.getPrompts).mockRejectedValueOnce(new Error('offline'));
  vi.mocked(service.createPromptRequest).mockResolvedValueOnce({ id: 3 }).mockResolvedValueOnce({ id: 4 });
  await loadPrompts();
  await createPrompt('three');
  vi.mocked(service.getPrompts).mockResolvedValue(
    [1, 2, 3].map((id) => ({ id, text: ['one', 'two', 'three'][id - 1] ?? '' })),
  );
  await loadPrompts();
  await createPrompt('four');
  expect(texts()).toEqual(['one', 'two', 'three', 'four']);
});
