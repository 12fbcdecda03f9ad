// The service's model lists, in the language that the caller asks for.
import type { ModelList, TextModelsGroup } from '~/foundation/api/types';
import { httpClient } from '~/foundation/http/httpClient';

const getModels = <Answer>(path: string, lang: string) =>
  httpClient.getData<Answer>(path, { headers: { 'Accept-Language': lang } });

export async function getTextModels(lang: string): Promise<ModelList> {
  return (await getModels<{ models: ModelList }>('/models/v2', lang)).models;
}

export async function getImageModels(lang: string): Promise<ModelList> {
  return (await getModels<{ modelsImage: ModelList }>('/models-image', lang)).modelsImage;
}

export async function getVideoModels(lang: string): Promise<ModelList> {
  return (await getModels<{ modelsVideo: ModelList }>('/models-video', lang)).modelsVideo;
}

export async function getAssistantModels(lang: string): Promise<ModelList> {
  return (await getModels<{ assistantModels: ModelList }>('/models-assistant', lang)).assistantModels;
}

export async function getRealtimeModels(lang: string): Promise<ModelList> {
  return (await getModels<{ realtimeModels: ModelList }>('/models-realtime', lang)).realtimeModels;
}

/** Text models by maker, or, sorted, by class. */
async function getTextModelsGroup(lang: string, isSorted = false): Promise<TextModelsGroup> {
  const path = isSorted ? '/models?isSortedModels=true' : '/models';
  return (await getModels<{ modelsGroup: TextModelsGroup }>(path, lang)).modelsGroup;
}

export interface TextModelGroups {
  textGroup: TextModelsGroup;
  textSortedGroup?: TextModelsGroup;
}

export async function fetchTextModelGroups(lang: string, isSorted = false): Promise<TextModelGroups> {
  const textGroup = await getTextModelsGroup(lang);
  if (!isSorted) return { textGroup };
  return { textGroup, textSortedGroup: await getTextModelsGroup(lang, true) };
}
