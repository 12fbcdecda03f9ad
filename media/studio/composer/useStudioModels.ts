import { getGenerationKind } from './generationModes';
import { useSelectedModels } from './imageModelSelection';
import { videoModelOf } from './sendDraft';
import { draftOptionsStore, useDraftPhotos } from './studioDraft';

/**
 * Returns what the studio's next request will do (create, edit or merge pictures, or make a film), and the models that
 * are selected for it.
 */
export function useStudioModels() {
  const { mode, videoModel } = draftOptionsStore();
  const kind = getGenerationKind(mode, useDraftPhotos().length);
  const imageModels = useSelectedModels(kind === 'video' ? 'creation' : kind);
  return { kind, models: kind === 'video' ? [videoModelOf(videoModel)] : imageModels };
}
