// Which models the user has chosen for new pictures, and which for changing pictures: one, or several that each do it.
import { create } from 'zustand';
import type { ModelInfo } from '~/foundation/api/types';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { userStore } from '~/foundation/shell/user';
import { EDIT_CAPABLE_MODELS, MERGE_CAPABLE_MODELS } from '~/media/imageModelRules';
import { defaultModelOf, onNewDefaultModel } from '~/models/defaultModel';
import type { GenerationKind } from './generationModes';

export const MAX_IMAGE_MODELS = 5;

type Purpose = 'creation' | 'edit';
export type PictureKind = Exclude<GenerationKind, 'video'>;

const KEYS = {
  creation: { hasSeveral: storageKeys.IS_MULTI_MODEL, models: storageKeys.IMAGE_MODELS },
  edit: { hasSeveral: storageKeys.IS_MULTI_MODEL_EDIT, models: storageKeys.IMAGE_EDIT_MODELS },
} as const;

/** For whoever has chosen none. */
export const FALLBACK_IMAGE_MODEL = 'GPT_IMAGE_1_5';
const CAPABLE_MODELS: Record<PictureKind, readonly string[] | null> = {
  creation: null,
  edit: EDIT_CAPABLE_MODELS,
  merge: MERGE_CAPABLE_MODELS,
};

/** Only a choice of several models outlives the page; otherwise the user's default model is the one to begin with. */
function readChoice(purpose: Purpose): readonly string[] {
  if (localStore.getItem(KEYS[purpose].hasSeveral) !== 'true') return [];
  const stored = localStore.readJson(KEYS[purpose].models);
  const models = Array.isArray(stored) ? stored.filter((model) => typeof model === 'string') : [];
  return [...new Set<string>(models)].slice(0, MAX_IMAGE_MODELS);
}

/** Empty: the user's default model. */
const selectionStore = create<Record<Purpose, readonly string[]>>(() => ({
  creation: readChoice('creation'),
  edit: readChoice('edit'),
}));

const purposeOf = (kind: PictureKind): Purpose => (kind === 'creation' ? 'creation' : 'edit');

export function chooseModels(kind: PictureKind, models: readonly string[]): void {
  const purpose = purposeOf(kind);
  selectionStore.setState({ [purpose]: models });
  localStore.setItem(KEYS[purpose].models, JSON.stringify(models));
  localStore.setItem(KEYS[purpose].hasSeveral, String(models.length > 1));
}

/** Several stay chosen: they were ticked for more than one request. */
const followDefault = (kind: PictureKind) => () => {
  if (selectionStore.getState()[purposeOf(kind)].length === 1) chooseModels(kind, []);
};
onNewDefaultModel('image', followDefault('creation'));
onNewDefaultModel('imageEdit', followDefault('edit'));

/** Of the chosen models those that can do it, else the default one, else the first that can. Photos are merged once. */
export function pickCapableModels(
  kind: PictureKind,
  chosen: readonly string[],
  defaultModel?: string | null,
): string[] {
  const capable = CAPABLE_MODELS[kind];
  const isCapable = (model: string) => capable?.includes(model) ?? true;
  const usable = chosen.filter(isCapable);
  if (usable.length > 0) return kind === 'merge' ? usable.slice(0, 1) : usable;
  const usual = defaultModel || (chosen.length === 0 ? FALLBACK_IMAGE_MODEL : '');
  return [usual && isCapable(usual) ? usual : (capable?.[0] ?? FALLBACK_IMAGE_MODEL)];
}

const defaultFor = (kind: PictureKind, user = userStore.getState().user) =>
  defaultModelOf(user, kind === 'creation' ? 'image' : 'imageEdit');

export const selectedModels = (kind: PictureKind): string[] =>
  pickCapableModels(kind, selectionStore.getState()[purposeOf(kind)], defaultFor(kind));

export function useSelectedModels(kind: PictureKind): string[] {
  const chosen = selectionStore((state) => state[purposeOf(kind)]);
  const defaultModel = userStore(({ user }) => defaultFor(kind, user));
  return pickCapableModels(kind, chosen, defaultModel);
}

const isCapableOf =
  (kind: PictureKind) =>
  ({ model }: ModelInfo) =>
    CAPABLE_MODELS[kind]?.includes(model) ?? true;

/** For the model picker. */
export const capableModelFilters: Record<PictureKind, (model: ModelInfo) => boolean> = {
  creation: isCapableOf('creation'),
  edit: isCapableOf('edit'),
  merge: isCapableOf('merge'),
};
