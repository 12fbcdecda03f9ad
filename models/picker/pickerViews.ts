// Remembers the tab, the company and the sort order that the user has chosen for each kind of model.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import type { ModelKind } from '../modelIds';
import { DEFAULT_PICKER_VIEW, type PickerView } from './pickerRules';

/** Stored in local storage under `selected_tab_models`. */
type StoredViews = Partial<Record<ModelKind, Partial<PickerView>>>;

function readViews(): StoredViews {
  const stored = localStore.readJson(storageKeys.MODEL_PICKER_VIEWS);
  return stored !== null && typeof stored === 'object' && !Array.isArray(stored) ? stored : {};
}

const viewsStore = create<StoredViews>(readViews);

/** Returns the chosen tab, company and sort order of the picker, and a function that changes them. */
export function usePickerView(kind: ModelKind): [PickerView, (change: Partial<PickerView>) => void] {
  const view = { ...DEFAULT_PICKER_VIEW, ...viewsStore((views) => views[kind]) };
  return [view, (change) => changeView(kind, { ...view, ...change })];
}

/** Changes the view of one kind only, because another browser tab may have changed the others. */
function changeView(kind: ModelKind, view: PickerView): void {
  const views = { ...readViews(), [kind]: view };
  viewsStore.setState(views);
  localStore.setItem(storageKeys.MODEL_PICKER_VIEWS, JSON.stringify(views));
}
