// The saved prompts, loaded when they are first looked for.
import { create } from 'zustand';
import { orFind } from '~/foundation/http/lookFor';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { createPromptRequest, deletePromptRequest, getPrompts } from './promptApi';
import { CUSTOM_CATEGORY } from './promptRules';
import type { Prompt } from './types';

interface PromptState {
  prompts: readonly Prompt[];
  isLoading: boolean;
  /** What was written here before that is only a part of them. */
  hasLoaded: boolean;
  deletingId: number | null;
}

export const promptStore = create<PromptState>(() => ({
  prompts: [],
  isLoading: false,
  hasLoaded: false,
  deletingId: null,
}));

export async function loadPrompts(): Promise<void> {
  const { hasLoaded, isLoading } = promptStore.getState();
  if (hasLoaded || isLoading) return;
  promptStore.setState({ isLoading: true });
  try {
    const loaded = (await getPrompts()).map((prompt) => ({ ...prompt, category: prompt.category || CUSTOM_CATEGORY }));
    const ids = new Set(loaded.map(({ id }) => id));
    promptStore.setState(({ prompts }) => ({
      // One may have been written while they were on their way.
      prompts: [...loaded, ...prompts.filter(({ id }) => !ids.has(id))],
      hasLoaded: true,
    }));
  } catch (failure) {
    toastFailure(failure);
  } finally {
    promptStore.setState({ isLoading: false });
  }
}

/** Nothing comes back from a refusal, so that a form keeps its text. */
export async function createPrompt(text: string): Promise<Prompt | undefined> {
  try {
    const known = new Set(promptStore.getState().prompts.map(({ id }) => id));
    const { id, isCommon } = await orFind(createPromptRequest(text), async () =>
      (await getPrompts()).find((prompt) => prompt.text === text && !known.has(prompt.id)),
    );
    const prompt = { id, text, textEn: '', isCommon, category: CUSTOM_CATEGORY };
    promptStore.setState(({ prompts }) => ({ prompts: [...prompts, prompt] }));
    return prompt;
  } catch (failure) {
    toastFailure(failure);
    return undefined;
  }
}

/** Resolves with whether the prompt is gone. */
export async function deletePrompt(id: number): Promise<boolean> {
  promptStore.setState({ deletingId: id });
  try {
    await orFind(
      deletePromptRequest(id),
      async () => !(await getPrompts()).some((prompt) => prompt.id === id) || undefined,
    );
    promptStore.setState(({ prompts }) => ({ prompts: prompts.filter((prompt) => prompt.id !== id) }));
    return true;
  } catch (failure) {
    toastFailure(failure);
    return false;
  } finally {
    promptStore.setState({ deletingId: null });
  }
}
