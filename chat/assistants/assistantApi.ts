import { httpClient } from '~/foundation/http/httpClient';
import { currentLanguage } from '~/foundation/shell/language';
import type { Assistant, AssistantFile, AssistantSettings } from '../assistantTypes';

/** What is sent to create or update an assistant: its settings, and the ids of its documents and web pages. */
export interface AssistantRequest extends AssistantSettings {
  files: number[];
}

export const createAssistant = (request: AssistantRequest) =>
  httpClient.postData<Assistant>('/assistant/init', request);

export const updateAssistant = (assistantId: number, request: AssistantRequest) =>
  httpClient.postData<Assistant>('/assistant/update', { assistantId, ...request });

/** Uploads a document on which an assistant will base its answers. */
export function uploadDocument(file: File): Promise<AssistantFile> {
  const form = new FormData();
  form.append('file', file);
  form.append('lang', currentLanguage());
  return httpClient.postData('/assistant/file', form);
}

/** Makes the service read a web page. If the service knows the page already, it reads the page again. */
export const readWebPageSource = (url: string) => httpClient.postData<AssistantFile>('/assistant/url', { url });

/** Deletes a document or web page of an assistant on the service. */
export const deleteSource = (fileId: number) => httpClient.deleteData('/assistant/file', { fileId });

/** Clears the conversation with an assistant. The service replaces the assistant's chat with one that has a new id. */
export const requestFreshChat = (assistantId: number) =>
  httpClient.postData<{ chatContextId: number }>('/assistant/reset', { assistantId });
