// Pictures and films: as the service's gallery holds them, and as the screens show those that are still being made.
import type { ProgressConfig } from '~/messages/progress/generationTimes';

export type MediaType = 'image' | 'video';

interface SourceFile {
  uploadUrl: string;
}

/** A picture or film. The service sends of these fields what it has. */
export interface GalleryItem {
  id: number;
  mediaType: MediaType;
  imageUrl?: string;
  /** A smaller copy for grids. */
  imageUrl500px?: string;
  /** A film's still picture. */
  previewUrl?: string;
  /** Empty while the film is being made. */
  videoUrl?: string;
  prompt?: string;
  /** The model, in the service's own words: they are compared with what it says later. */
  imageGenerationType?: string;
  /** Of what was just made here: shown in place of the model. The service knows nothing of it. */
  title?: string;
  videoGenerationType?: string;
  generationType?: 'text-to-video' | 'image-to-video';
  /** What the service can do next with the picture, such as "U1" or "🔄". */
  buttons?: string[];
  /** What a button's request names the picture by. Without it the picture has no working buttons. */
  buttonId?: string | number;
  createdAt?: Date | string;
  /** "16:9"; "auto", "null" and nothing mean that it isn't known. */
  aspectRatio?: string;
  status?: 'IN_PROGRESS' | 'COMPLETED';
  /** In seconds. */
  duration?: number;
  isFavorite?: boolean;
  /** Shows what a model can do. The service knows nothing of it. */
  isSample?: boolean;
  /** The pictures of which this one was made: as records or as plain addresses. */
  originalFile?: SourceFile;
  secondOriginalFile?: SourceFile;
  thirdOriginalFile?: SourceFile;
  fourthOriginalFile?: SourceFile;
  originalUrl?: string;
  secondOriginalUrl?: string;
  thirdOriginalUrl?: string;
  fourthOriginalUrl?: string;
}

/** The card of a picture that is being made. */
export interface ProcessingItem {
  id: string;
  isProcessing: true;
  /** The text on the card. */
  modelName: string;
  progressConfig?: ProgressConfig;
  aspectRatio?: string;
}

export type GridEntry = GalleryItem | ProcessingItem;
