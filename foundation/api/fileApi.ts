// Uploads files: documents that the service reads, and pictures that it describes or edits.
import { appConfig } from '~/foundation/config/appConfig';
import { getPlatformCode } from '~/foundation/config/platformInfo';
import { httpClient, type RequestOptions } from '~/foundation/http/httpClient';
import { useApiRequest } from '~/foundation/http/useApiRequest';

/** The service's names for edits with GPT's image models. `recognizeImage` sends one as `mode`. */
export const GptImageEditMode = {
  GptImageEdit: 'edit_gpt',
  GptImageEditHigh: 'edit_gpt_high',
  GptImage1_5Edit: 'edit_gpt_1_5',
  GptImage1_5EditHigh: 'edit_gpt_1_5_high',
} as const;
/** The service's name for an edit with the Flux model. */
export const FluxEditMode = { FluxKontextMaxEdit: 'edit_flux_kontext_max' } as const;
/** The service's names for edits with Google's image models. */
export const GoogleEditMode = {
  GoogleNanoBananaEdit: 'edit_google_nano_banana',
  GoogleNanoBananaProEdit: 'edit_google_nano_banana_pro',
} as const;
/** The service's name for an edit with the Qwen model. */
export const QwenEditMode = { QwenLoraEdit: 'edit_qwen_lora' } as const;

type ValueOf<Record> = Record[keyof Record];
/** The service's names for editing a picture. Each model has its own. "edit" is for models that aren't listed here. */
export type ImageEditMode =
  | 'edit'
  | ValueOf<typeof GptImageEditMode>
  | ValueOf<typeof FluxEditMode>
  | ValueOf<typeof GoogleEditMode>
  | ValueOf<typeof QwenEditMode>;

/** The text that the service has read in an uploaded document. */
export interface ParsedDocument {
  text: string;
  fileId: string;
}

/** Uploads a document. Resolves with the text that the service has read in it. */
export function parseFile({ file, lang }: { file: File; lang: string }) {
  const form = new FormData();
  form.append('file', file);
  form.append('lang', lang);
  form.append('from', String(getPlatformCode()));
  return httpClient.postData<ParsedDocument>('/file/parse-file-formdata', form);
}

interface RecognizeImageRequest {
  /** "no_text" returns a description of the picture. Any other mode makes a new picture from it. */
  mode: 'no_text' | ImageEditMode;
  chatContextId: number | string;
  lang: string;
  file?: File | null;
  files?: File[];
  imageUrls?: string[];
  version?: string;
  caption?: string;
}

/** `text` comes from the mode "no_text", the other fields come from an edit. */
interface RecognizedImage {
  text?: string;
  imageUrl?: string;
  buttonMessageId?: string | number;
  buttons?: string[];
  imageGenerationType?: string;
  description?: string;
}

/** Lets the service describe pictures, or make a new picture from them. The `mode` decides which. */
export function recognizeImage(request: RecognizeImageRequest, options?: RequestOptions) {
  const { mode, chatContextId, lang, file, files = [], imageUrls = [], version, caption } = request;
  const form = new FormData();
  form.append('mode', mode);
  form.append('chatContextId', String(chatContextId));
  form.append('lang', lang);
  form.append('from', String(getPlatformCode()));
  form.append('isInternational', String(appConfig.IS_INTERNATIONAL));
  if (file) form.append('image', file);
  for (const image of files) form.append('images', image);
  for (const address of imageUrls) form.append('imageUrls', address);
  if (version) form.append('version', version);
  if (caption) form.append('caption', caption);
  return httpClient.postData<RecognizedImage>('/file/recognize', form, options);
}
/** Returns a function that calls `recognizeImage`, and the state of this request. */
export const useRecognizeImage = () => useApiRequest((request: RecognizeImageRequest) => recognizeImage(request));
