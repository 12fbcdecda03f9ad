/*
 * Checks how model ids turn into names: first from the client's own tables, then with titles in
 * the shared store, which take precedence. The last test covers the id checks.
 */
import { afterEach, expect, test } from 'vitest';
import type { TextModelsGroup } from '~/foundation/api/types';
import { isImageModel, isVideoModel, type ModelKind } from './modelIds';
import { getModelLongName, getShortChatModelName, modelNameOf } from './modelNames';
import { modelsStore } from './modelsStore';

// `true` replaces the whole state. Without it, the empty object would be merged, and the
// `textGroup` of one test would remain for the next.
afterEach(() => modelsStore.setState({}, true));

// Marks are appended exactly as stored, so 'Gemini 2.5 Pro' with '⚡ ' keeps its trailing space.
// 'constructor' makes sure that properties inherited by every object don't pass for models.
test.each<[id: string, kind: ModelKind, short: string, long: string | undefined]>([
  ['gpt-4o', 'chat', 'ChatGPT 4o', 'ChatGPT 4o⚡'],
  ['gpt-4o', 'assistant', 'ChatGPT 4o', 'ChatGPT 4o⚡'],
  ['gemini-3-pro', 'chat', 'Gemini 3.0 Pro', 'Gemini 3 Pro⚡'],
  ['gemini-pro', 'chat', 'Gemini 2.5 Pro', 'Gemini 2.5 Pro⚡ '],
  ['GPT_IMAGE_1_5', 'image', 'GPT Image 1.5', 'GPT Image 1.5⚡ 🆕'],
  ['multi-model', 'image', 'Multi Model', undefined],
  ['kling-v2.6/pro', 'video', 'KLING 2.6 Pro', 'KLING 2.6 Pro ⚡\uFE0F 🆕'],
  ['veo-3.1/fast', 'video', 'Veo 3.1 Fast', 'Veo 3.1 Fast⚡\uFE0F'],
  ['gpt-4o-realtime', 'realtime', 'ChatGPT 4o⚡', 'ChatGPT 4o⚡'],
  ['model-of-tomorrow', 'chat', '', undefined],
  ['constructor', 'image', '', undefined],
])('%s as %s', (id, kind, short, long) => {
  expect(getShortChatModelName(id, kind)).toBe(short);
  expect(getModelLongName(id, kind)).toBe(long);
});

test("the service's titles come first, then our names, then the id", () => {
  // The empty title of 'gpt-4o' must count as missing, so that the client's name is used.
  const models = [
    { model: 'gpt-5', titleWithoutIcon: 'Five' },
    { model: 'gpt-4o', titleWithoutIcon: '' },
  ];
  modelsStore.setState({ textGroup: { Anthropic: { models } } as unknown as TextModelsGroup });

  const ids = ['gpt-5', 'gpt-4o', 'model-of-tomorrow'];
  expect(ids.map(modelNameOf)).toEqual(['Five', 'ChatGPT 4o', 'model-of-tomorrow']);
});

test('only ids count as models, not names', () => {
  // This is the short name stored under the id 'GPT_IMAGE'.
  expect(isImageModel('GPT Image 1')).toBe(false);
  expect(isVideoModel('kling-v1.5/pro')).toBe(true);
});
