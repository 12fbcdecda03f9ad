// The saved prompts. They load each time the user opens the list.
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
  /**
   * False until all prompts have loaded. Before that, the store contains only prompts that were created on this page.
   */
  hasLoaded: boolean;
  deletingId: number | null;
  /**
   * True for a moment after a refresh has moved the prompts on the screen. The user can't delete a prompt then, because
   * their finger may hit another prompt than they meant.
   */
  isDeletionBlocked: boolean;
}

export const promptStore = create<PromptState>(() => ({
  prompts: [],
  isLoading: false,
  hasLoaded: false,
  deletingId: null,
  isDeletionBlocked: false,
}));

/**
 * Deleting is blocked for this time after a prompt has moved or disappeared, because a second tap would hit another
 * prompt.
 */
const SECOND_TAP_MS = 500;

/**
 * Loads the prompts. Called each time the user opens the list, because another browser tab may have changed them, and
 * when the device is online again while the list is open. The known prompts stay visible meanwhile.
 */
export async function loadPrompts(): Promise<void> {
  const { prompts: known, hasLoaded, isLoading } = promptStore.getState();
  if (isLoading) return;
  promptStore.setState({ isLoading: !hasLoaded });
  try {
    const loaded = (await getPrompts()).map((prompt) => ({ ...prompt, category: prompt.category || CUSTOM_CATEGORY }));
    const isIn = (prompts: readonly Prompt[], { id }: Prompt) => prompts.some((prompt) => prompt.id === id);
    promptStore.setState(({ prompts }) => ({
      // Keeps prompts that were created here during the request, and leaves out prompts that were deleted here.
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

/** Creates a prompt. Resolves with undefined if that fails, so that the form keeps its text. */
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

/** Deletes a saved prompt. Resolves with whether that has succeeded. */
export async function deletePrompt(id: number): Promise<boolean> {
  promptStore.setState({ deletingId: id });
  try {
    await recoverLostResponse(
      deletePromptRequest(id),
      async () => !(await getPrompts()).some((prompt) => prompt.id === id) || undefined,
    ).catch((failure) => {
      // Status 404: the prompt was already deleted in another browser tab or on another device.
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
