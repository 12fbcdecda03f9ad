// Requests for saved prompts. The service spells the word "promt".
import { httpClient } from '~/foundation/http/httpClient';
import type { Prompt } from './types';

/**
 * Unwraps the list from the answer's `promts` field.
 */
export const getPrompts = async (): Promise<Prompt[]> =>
  (await httpClient.getData<{ promts: Prompt[] }>('/promt')).promts;

/**
 * The answer is typed with only the id and `isCommon`, so the caller has to add the text itself.
 */
export const createPromptRequest = async (text: string) =>
  (await httpClient.postData<{ promt: Pick<Prompt, 'id' | 'isCommon'> }>('/promt', { text })).promt;

export const deletePromptRequest = (promtId: number) => httpClient.deleteData('/promt', { promtId });
