import { getGenerationKind } from './generationModes';
import { useSelectedModels } from './imageModelSelection';
import { videoModelOf } from './sendDraft';
import { draftOptionsStore, useDraftPhotos } from './studioDraft';

/** What the next request comes to, and which models will do it. */
export function useStudioModels() {
  const { mode, videoModel } = draftOptionsStore();
  const kind = getGenerationKind(mode, useDraftPhotos().length);
  const imageModels = useSelectedModels(kind === 'video' ? 'creation' : kind);
  return { kind, models: kind === 'video' ? [videoModelOf(videoModel)] : imageModels };
}
