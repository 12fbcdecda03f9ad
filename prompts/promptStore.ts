// The saved prompts, loaded when they are first looked for.
import { create } from 'zustand';
import { toHttpError } from '~/foundation/http/httpError';
import { recoverLostResponse } from '~/foundation/http/lostResponse';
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
  /** Others have just taken the places on the screen: nothing is deleted by a finger that was on its way. */
  isDeletionBlocked: boolean;
}

export const promptStore = create<PromptState>(() => ({
  prompts: [],
  isLoading: false,
  hasLoaded: false,
  deletingId: null,
  isDeletionBlocked: false,
}));

/** So long nothing else is deleted: the next prompt has come under a finger that may tap twice. */
const SECOND_TAP_MS = 500;

/** Another window may have written or deleted some since: they are asked for again, unseen, whenever they are looked for. */
export async function loadPrompts(): Promise<void> {
  const { prompts: known, hasLoaded, isLoading } = promptStore.getState();
  if (isLoading) return;
  promptStore.setState({ isLoading: !hasLoaded });
  try {
    const loaded = (await getPrompts()).map((prompt) => ({ ...prompt, category: prompt.category || CUSTOM_CATEGORY }));
    const isIn = (prompts: readonly Prompt[], { id }: Prompt) => prompts.some((prompt) => prompt.id === id);
    promptStore.setState(({ prompts }) => ({
      // What was written or deleted here while they were on their way stays so.
      prompts: [
        ...loaded.filter((prompt) => isIn(prompts, prompt) || !isIn(known, prompt)),
        ...prompts.filter((prompt) => !isIn(known, prompt) && !isIn(loaded, prompt)),
      ],
      hasLoaded: true,
    }));
    const { prompts } = promptStore.getState();
    if (hasLoaded && known.some(({ id }, place) => id !== prompts[place]?.id)) {
      promptStore.setState({ isDeletionBlocked: true });
      setTimeout(() => promptStore.setState({ isDeletionBlocked: false }), SECOND_TAP_MS);
    }
  } catch (failure) {
    if (!hasLoaded) toastFailure(failure);
  } finally {
    promptStore.setState({ isLoading: false });
  }
}

/** Nothing comes back from a refusal, so that a form keeps its text. */
export async function createPrompt(text: string): Promise<Prompt | undefined> {
  try {
    const known = new Set(promptStore.getState().prompts.map(({ id }) => id));
    const { id, isCommon } = await recoverLostResponse(createPromptRequest(text), async () =>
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
    await recoverLostResponse(
      deletePromptRequest(id),
      async () => !(await getPrompts()).some((prompt) => prompt.id === id) || undefined,
    ).catch((failure) => {
      // Deleted elsewhere, it is as gone as it should be.
      if (toHttpError(failure).statusCode !== 404) throw failure;
    });
    promptStore.setState(({ prompts }) => ({ prompts: prompts.filter((prompt) => prompt.id !== id) }));
    return true;
  } catch (failure) {
    toastFailure(failure);
    return false;
  } finally {
    setTimeout(() => promptStore.setState({ deletingId: null }), SECOND_TAP_MS);
  }
}
