import { httpClient } from '~/foundation/http/httpClient';
import { currentLanguage } from '~/foundation/shell/language';
import type { Assistant, AssistantFile, AssistantSettings } from './types';

/** With the ids of the documents and pages that belong to it. */
export interface AssistantRequest extends AssistantSettings {
  files: number[];
}

export const createAssistant = (request: AssistantRequest) =>
  httpClient.postData<Assistant>('/assistant/init', request);

export const updateAssistant = (assistantId: number, request: AssistantRequest) =>
  httpClient.postData<Assistant>('/assistant/update', { assistantId, ...request });

export function uploadDocument(file: File): Promise<AssistantFile> {
  const form = new FormData();
  form.append('file', file);
  form.append('lang', currentLanguage());
  return httpClient.postData('/assistant/file', form);
}

/** Asked for again, the service reads the page anew. */
export const readWebPageSource = (url: string) => httpClient.postData<AssistantFile>('/assistant/url', { url });

export const deleteSource = (fileId: number) => httpClient.deleteData('/assistant/file', { fileId });

/** An assistant forgets a conversation by getting a chat of a new id. */
export const requestFreshChat = (assistantId: number) =>
  httpClient.postData<{ chatContextId: number }>('/assistant/reset', { assistantId });
