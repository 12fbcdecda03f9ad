// Loads the service's model lists in the requested language.
import type { ModelList, TextModelsGroup } from '~/foundation/api/types';
import { httpClient } from '~/foundation/http/httpClient';

interface ModelsRequest {
  lang?: string;
  options?: Omit<RequestInit, 'headers'>;
}

const getModels = <Answer>(path: string, { lang = '', options }: ModelsRequest) =>
  httpClient.getData<Answer>(path, { ...options, headers: { 'Accept-Language': lang } });

export async function getTextModels(request: ModelsRequest): Promise<ModelList> {
  return (await getModels<{ models: ModelList }>('/models/v2', request)).models;
}

export async function getImageModels(request: ModelsRequest): Promise<ModelList> {
  return (await getModels<{ modelsImage: ModelList }>('/models-image', request)).modelsImage;
}

export async function getVideoModels(request: ModelsRequest): Promise<ModelList> {
  return (await getModels<{ modelsVideo: ModelList }>('/models-video', request)).modelsVideo;
}

export async function getAssistantModels(request: ModelsRequest): Promise<ModelList> {
  return (await getModels<{ assistantModels: ModelList }>('/models-assistant', request)).assistantModels;
}

export async function getRealtimeModels(request: ModelsRequest): Promise<ModelList> {
  return (await getModels<{ realtimeModels: ModelList }>('/models-realtime', request)).realtimeModels;
}

/** Returns the text models grouped by maker, or as basic, advanced and internet models if `isSortedModels` is true. */
export async function getTextModelsGroup({
  isSortedModels,
  ...request
}: ModelsRequest & { isSortedModels?: boolean }): Promise<TextModelsGroup> {
  const query = isSortedModels === undefined ? '' : `?isSortedModels=${isSortedModels}`;
  return (await getModels<{ modelsGroup: TextModelsGroup }>(`/models${query}`, request)).modelsGroup;
}

/** The text models grouped by maker, and as basic, advanced and internet models if the user wants that. */
export interface TextModelGroups {
  textGroup: TextModelsGroup;
  textSortedGroup?: TextModelsGroup;
}

/**
 * Loads the text models grouped by maker and, if `isSorted` is true, also as basic, advanced and internet models. Each
 * grouping needs its own request.
 */
export async function fetchTextModelGroups(lang: string, isSorted = false): Promise<TextModelGroups> {
  const textGroup = await getTextModelsGroup({ lang });
  if (!isSorted) return { textGroup };
  return { textGroup, textSortedGroup: await getTextModelsGroup({ lang, isSortedModels: true }) };
}
