// Knows which tab of the free chat is open, and which model is selected there. The address contains the tab, and can name
// the first model.
import { useEffect, useLayoutEffect } from 'react';
import { useSearchParams } from 'react-router';
import { create } from 'zustand';
import { DEMONSTRATION_MODE, IMAGE_MODE, MODE_PARAM, MODEL_PARAM, VIDEO_MODE } from '~/foundation/config/queryKeys';
import { setQueryParams } from '~/foundation/shell/address/address';
import { isImageModel, isVideoModel } from '~/models/modelIds';
import { FREE_IMAGE_MODEL } from './freePictures';
import { reportGoal } from './signUpGate';

const FALLBACK_FREE_VIDEO_MODEL = 'seedance-v1/lite';

/** The tabs of the free chat: text, pictures and films. */
export type FreeChatMode = typeof DEMONSTRATION_MODE | typeof IMAGE_MODE | typeof VIDEO_MODE;

/** Returns the open tab of the free chat. */
export function useFreeChatMode(): FreeChatMode {
  const mode = useSearchParams()[0].get(MODE_PARAM);
  return mode === IMAGE_MODE || mode === VIDEO_MODE ? mode : DEMONSTRATION_MODE;
}

/** Opens a tab of the free chat. */
export function openFreeChatMode(mode: FreeChatMode): void {
  reportGoal('try_to_change_tab');
  setQueryParams({ [MODE_PARAM]: mode, [MODEL_PARAM]: null }, { asNewEntry: true });
}

/** The model that the visitor has picked in the open tab. */
const pickedModelStore = create<{ model?: string }>(() => ({}));

/** Selects a model for the open tab of the free chat, and reports this to the analytics. */
export function pickFreeModel(model: string): void {
  reportGoal(`try_to_change_${model}_model`);
  pickedModelStore.setState({ model });
}

/** Forgets the picked model when the visitor opens another tab or leaves the free chat. */
export function useForgetPickedModel(mode: FreeChatMode): void {
  // Runs before the browser paints, so that the next tab never shows this model.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the effect ends when the tab changes
  useLayoutEffect(() => () => pickedModelStore.setState({ model: undefined }), [mode]);
}

/** Returns the picked model. If the visitor has picked none, returns the one in the address, or the default one. */
function useFreeModel(isKnown: (id: string) => boolean, fallback: string): string {
  const named = useSearchParams()[0].get(MODEL_PARAM);
  const picked = pickedModelStore(({ model }) => model);
  const isMistaken = named !== null && !isKnown(named);

  useEffect(() => {
    if (isMistaken) setQueryParams({ [MODEL_PARAM]: null });
  }, [isMistaken]);

  return picked ?? (isMistaken ? fallback : (named ?? fallback));
}

/** Returns the image model that is selected in the free chat. */
export const useFreeImageModel = (): string => useFreeModel(isImageModel, FREE_IMAGE_MODEL);
/** Returns the video model that is selected in the free chat. */
export const useFreeVideoModel = (): string => useFreeModel(isVideoModel, FALLBACK_FREE_VIDEO_MODEL);
