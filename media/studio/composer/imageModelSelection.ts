// The models that the user has chosen for new pictures, and those for changing pictures. If there are several, each of
// them makes a picture.
import { create } from 'zustand';
import type { ModelInfo, ModelList } from '~/foundation/api/types';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { userStore } from '~/foundation/shell/user';
import { EDIT_CAPABLE_MODELS, MERGE_CAPABLE_MODELS } from '~/media/imageModelRules';
import { defaultModelOf, onNewDefaultModel } from '~/models/defaultModel';
import { modelsStore } from '~/models/modelsStore';
import type { GenerationKind } from './generationModes';

/** Limits how many models the user can choose for one request. */
export const MAX_IMAGE_MODELS = 5;

type Purpose = 'creation' | 'edit';

/** What the user wants: a new picture, a change of a picture, or one picture made from several. */
export type PictureKind = Exclude<GenerationKind, 'video'>;

const KEYS = {
  creation: { hasSeveral: storageKeys.IS_MULTI_MODEL, models: storageKeys.IMAGE_MODELS },
  edit: { hasSeveral: storageKeys.IS_MULTI_MODEL_EDIT, models: storageKeys.IMAGE_EDIT_MODELS },
} as const;

/** The image model of users who have neither chosen a model nor set a default model. */
export const FALLBACK_IMAGE_MODEL = 'GPT_IMAGE_1_5';
const CAPABLE_MODELS: Record<PictureKind, readonly string[] | null> = {
  creation: null,
  edit: EDIT_CAPABLE_MODELS,
  merge: MERGE_CAPABLE_MODELS,
};

/**
 * Reads the stored choice of several models. A single model isn't restored, because after each page load, the studio
 * begins with the user's default model.
 */
function readChoice(purpose: Purpose): readonly string[] {
  if (localStore.getItem(KEYS[purpose].hasSeveral) !== 'true') return [];
  const stored = localStore.readJson(KEYS[purpose].models);
  const models = Array.isArray(stored) ? stored.filter((model) => typeof model === 'string') : [];
  return [...new Set<string>(models)].slice(0, MAX_IMAGE_MODELS);
}

/** An empty list stands for the user's default model. */
const selectionStore = create<Record<Purpose, readonly string[]>>(() => ({
  creation: readChoice('creation'),
  edit: readChoice('edit'),
}));

const purposeOf = (kind: PictureKind): Purpose => (kind === 'creation' ? 'creation' : 'edit');

/** Stores the models that the user has chosen: one list for new pictures, and one for both edits and merges. */
export function chooseModels(kind: PictureKind, models: readonly string[]): void {
  const purpose = purposeOf(kind);
  selectionStore.setState({ [purpose]: models });
  localStore.setItem(KEYS[purpose].models, JSON.stringify(models));
  localStore.setItem(KEYS[purpose].hasSeveral, String(models.length > 1));
}

/** The default models that the user has set in the studio, and that aren't in the user record yet. */
const unsavedDefaults: Record<Purpose, Set<string>> = { creation: new Set(), edit: new Set() };

/**
 * Uses a new default model at once, and also if it can't be saved. `saving` resolves with whether the service has saved
 * the model.
 */
export async function applyNewDefault(purpose: Purpose, model: string, saving: Promise<boolean>): Promise<void> {
  chooseModels(purpose, [model]);
  if (model === defaultFor(purpose)) return;
  unsavedDefaults[purpose].add(model);
  if (!(await saving)) unsavedDefaults[purpose].delete(model);
}

/**
 * When the user's default model changes, the new default replaces a single chosen model. Several chosen models stay,
 * because the user has chosen them for all further pictures. If the user has set the default model in the studio, it is
 * already in use there, and what they have chosen since then stays, too.
 */
const followDefault = (purpose: Purpose) => () => {
  if (unsavedDefaults[purpose].delete(defaultFor(purpose))) return;
  unsavedDefaults[purpose].clear();
  if (selectionStore.getState()[purpose].length === 1) chooseModels(purpose, []);
};
onNewDefaultModel('image', followDefault('creation'));
onNewDefaultModel('imageEdit', followDefault('edit'));

/**
 * Returns the chosen models that can carry out the request, or else the default model, or else the first one that can.
 * Returns only one model if the request merges photos.
 */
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

/**
 * Leaves out the chosen models that the service has withdrawn, because the picker doesn't show them, so the user couldn't
 * remove them. While the lists of image models are missing or empty, all models stay.
 */
function withoutWithdrawnModels(chosen: readonly string[], list?: ModelList): readonly string[] {
  const listed = list ? [...list.actual, ...list.all] : [];
  return listed.length > 0 ? chosen.filter((id) => listed.some(({ model }) => model === id)) : chosen;
}

/**
 * Returns the models that would carry out a request of this kind now: the chosen ones that can, or else the default model
 * or the first one that can.
 */
export function selectedModels(kind: PictureKind): string[] {
  const chosen = selectionStore.getState()[purposeOf(kind)];
  const list = modelsStore.getState().lists?.image;
  return pickCapableModels(kind, withoutWithdrawnModels(chosen, list), defaultFor(kind));
}

/** Returns the same as `selectedModels`, for components. */
export function useSelectedModels(kind: PictureKind): string[] {
  const chosen = selectionStore((state) => state[purposeOf(kind)]);
  const list = modelsStore(({ lists }) => lists?.image);
  const defaultModel = userStore(({ user }) => defaultFor(kind, user));
  return pickCapableModels(kind, withoutWithdrawnModels(chosen, list), defaultModel);
}

const isCapableOf =
  (kind: PictureKind) =>
  ({ model }: ModelInfo) =>
    CAPABLE_MODELS[kind]?.includes(model) ?? true;

/** For the model picker: tells which models can carry out each kind of request. */
export const capableModelFilters: Record<PictureKind, (model: ModelInfo) => boolean> = {
  creation: isCapableOf('creation'),
  edit: isCapableOf('edit'),
  merge: isCapableOf('merge'),
};
