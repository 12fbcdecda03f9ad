// Stores in the address which tab of the free chat is open, and which model is selected there.
import { useEffect } from 'react';
import { useSearchParams } from 'react-router';
import { DEMONSTRATION_MODE, IMAGE_MODE, MODE_PARAM, MODEL_PARAM, VIDEO_MODE } from '~/foundation/config/queryKeys';
import { setQueryParams } from '~/foundation/shell/address/address';
import { type ImageModelId, isImageModel, isVideoModel, type VideoModelId } from '~/models/modelIds';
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

/** Selects a model for the open tab of the free chat, and reports this to the analytics. */
export function setModelInAddress(model: string): void {
  reportGoal(`try_to_change_${model}_model`);
  setQueryParams({ [MODEL_PARAM]: model });
}

function useModelFromAddress<Id extends string>(isKnown: (id: string) => id is Id, fallback: Id): Id {
  const named = useSearchParams()[0].get(MODEL_PARAM);
  const isMistaken = named !== null && !isKnown(named);

  useEffect(() => {
    if (isMistaken) setQueryParams({ [MODEL_PARAM]: null });
  }, [isMistaken]);

  return named !== null && isKnown(named) ? named : fallback;
}

/** Returns the image model that the visitor has selected, or the default one. */
export const useFreeImageModel = (): ImageModelId => useModelFromAddress(isImageModel, FREE_IMAGE_MODEL);
/** Returns the video model that the visitor has selected, or the default one. */
export const useFreeVideoModel = (): VideoModelId => useModelFromAddress(isVideoModel, FALLBACK_FREE_VIDEO_MODEL);
