import { getGenerationKind } from './generationModes';
import { useSelectedModels } from './imageModelSelection';
import { videoModelOf } from './sendDraft';
import { draftOptions, usePhotos } from './studioDraft';

/** What the next request comes to, and which models will do it. */
export function useStudioModels() {
  const { mode, videoModel } = draftOptions();
  const kind = getGenerationKind(mode, usePhotos().length);
  const imageModels = useSelectedModels(kind === 'video' ? 'creation' : kind);
  return { kind, models: kind === 'video' ? [videoModelOf(videoModel)] : imageModels };
}
