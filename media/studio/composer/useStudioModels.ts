import { getGenerationKind } from './generationModes';
import { useSelectedModels } from './imageModelSelection';
import { videoModelOf } from './sendDraft';
import { draftOptionsStore, useDraftPhotos } from './studioDraft';

/** Returns the kind of the next request, and the models that will carry it out. */
export function useStudioModels() {
  const { mode, videoModel } = draftOptionsStore();
  const kind = getGenerationKind(mode, useDraftPhotos().length);
  const imageModels = useSelectedModels(kind === 'video' ? 'creation' : kind);
  return { kind, models: kind === 'video' ? [videoModelOf(videoModel)] : imageModels };
}
