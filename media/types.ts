// The types for pictures and films, finished or still being made.
import type { ProgressConfig } from '~/messages/progress/generationTimes';

export type MediaType = 'image' | 'video';

interface SourceFile {
  uploadUrl: string;
}

/** A picture or film. The service sends only the fields that it has. */
export interface GalleryItem {
  id: number;
  mediaType: MediaType;
  imageUrl?: string;
  /** A smaller copy for grids. */
  imageUrl500px?: string;
  /** A still picture of a film. */
  previewUrl?: string;
  /** Empty or missing while the film is being made. */
  videoUrl?: string;
  prompt?: string;
  /**
   * The model, as the service names it. The code compares it with later responses, so it isn't translated or shortened.
   * Only sample pictures and visitors' pictures, which aren't in the gallery, have the client's own short name here.
   */
  imageGenerationType?: string;
  /**
   * Shown in place of the model. Only pictures that were made since the page was loaded have a title, because the
   * service stores none.
   */
  title?: string;
  videoGenerationType?: string;
  generationType?: 'text-to-video' | 'image-to-video';
  /** The service's names for the picture's buttons, such as "U1", which enlarges the first of four pictures. */
  buttons?: string[];
  /** Identifies the picture in the request that a click on one of its buttons sends. Without it, they don't work. */
  buttonId?: string | number;
  createdAt?: Date | string;
  /** Such as "16:9". Unknown if it is "auto", "null" or missing. */
  aspectRatio?: string;
  status?: 'IN_PROGRESS' | 'COMPLETED';
  /** The film's length in seconds. */
  duration?: number;
  isFavorite?: boolean;
  /** An example of what a model can do. The service doesn't know it. */
  isSample?: boolean;
  /** This and the next fields name the pictures from which this one was made: as records or as plain addresses. */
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
  /** The text on the card, such as the model's name. */
  modelName: string;
  progressConfig?: ProgressConfig;
  aspectRatio?: string;
}

/** What a grid can contain: a picture, a film, or the card of a picture in progress. */
export type GridEntry = GalleryItem | ProcessingItem;
