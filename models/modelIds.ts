// The models that the client knows, by id, with their names. A model has the same id in requests, in stored data and
// here. The service may offer more models, so an unknown id is passed on unchanged.

/**
 * A model's short name, its marks (⚡ costs more, 🆕 new), and its long name, if that differs from the short one. Only
 * the long name is shown with the marks.
 */
export type ModelName = readonly [name: string, marks?: string, longWording?: string];
type ModelNames = Record<string, ModelName>;

/** The names of the models that write text, by id. */
export const chatModels = {
  'o3-mini': ['o3 mini', '⚡'],
  'o3-mini-high': ['o3 mini high', '⚡'],
  'gpt-3.5-turbo': ['ChatGPT 3.5'],
  'gpt-4': ['ChatGPT 4', '⚡'],
  'gpt-4-turbo': ['ChatGPT 4 Turbo', '⚡'],
  'gpt-4o': ['ChatGPT 4o', '⚡'],
  'gpt-4.1': ['GPT-4.1', ' ⚡'],
  'gpt-5.1': ['GPT-5.1', ' ⚡'],
  'gpt-5.1-high': ['GPT-5.1 High', ' ⚡'],
  'gpt-5.2': ['GPT-5.2', ' ⚡'],
  'gpt-5.2-high': ['GPT-5.2 High', ' ⚡'],
  'gpt-4o-mini': ['ChatGPT 4o mini'],
  'claude-3-haiku': ['Claude Haiku 3'],
  'claude-4.5-haiku': ['Claude Haiku 4.5'],
  'claude-3-sonnet': ['Claude Sonnet 4.5', '⚡'],
  'claude-3-sonnet-high': ['Claude Sonnet High 4.5', '⚡'],
  'claude-4.6-sonnet': ['Claude Sonnet 4.6', '⚡'],
  'claude-4.6-sonnet-high': ['Claude Sonnet High 4.6', '⚡'],
  'claude-3-opus': ['Claude Opus 4.1', '⚡'],
  'claude-4.5-opus': ['Claude Opus 4.5', '⚡'],
  'claude-4.6-opus': ['Claude Opus 4.6', '⚡'],
  'gemini-1.5-flash': ['Gemini 1.5 Flash'],
  'gemini-1.5-pro': ['Gemini 1.5 Pro', '⚡'],
  'o1-preview': ['o1 preview', ' ⚡'],
  o1: ['o1', ' ⚡'],
  'o1-mini': ['o1 mini', '⚡'],
  perplexity: ['Perplexity'],
  'perplexity-pro': ['Perplexity Pro', '⚡'],
  grok: ['Grok 4.1 xAI', '⚡'],
  deepseek: ['DeepSeek-R1'],
  'deepseek-v3.2': ['DeepSeek-V3.2', ' 🆕'],
  'gpt-4o-search-preview': ['GPT-4o Search', '⚡'],
  'gpt-4o-mini-search-preview': ['ChatGPT 4o mini search', '⚡'],
  'gemini-flash': ['Gemini 2.0 Flash', ' '],
  'gemini-pro': ['Gemini 2.5 Pro', '⚡ '],
  'gemini-3-pro': ['Gemini 3.0 Pro', '⚡', 'Gemini 3 Pro'],
  'gemini-3.1-pro': ['Gemini 3.1 Pro', '⚡🆕'],
  'gemini-3-flash': ['Gemini 3.0 Flash', '⚡', 'Gemini 3 Flash'],
  'gemini-2-flash-search': ['Gemini 2.0 Flash Search'],
  'gemini-3-pro-search': ['Gemini 3.0 Pro Search'],
  'gemini-3-flash-search': ['Gemini 3.0 Flash Search'],
  o3: ['o3', ' ⚡'],
  'gpt-5-pro': ['GPT-5 Pro', ' ⚡'],
  'o4-mini': ['o4-mini', '⚡'],
  'o4-mini-high': ['o4-mini high', '⚡'],
  'gpt-4.1-nano': ['GPT-4.1 nano'],
  'gpt-4.1-mini': ['GPT-4.1 mini'],
  'o3-pro': ['o3-pro', ' ⚡'],
  'o4-mini-deep-research': ['o4-mini Deep Research', '⚡'],
  'qwen3-thinking-2507': ['Qwen3'],
  'qwen3-max': ['Qwen3 Max', ' 🆕'],
  'qwen3.5': ['Qwen3.5'],
  'qwen3.5-plus': ['Qwen3.5 Plus', ' 🆕'],
} satisfies ModelNames;

/** The names of the models that make pictures, by id. */
export const imageModels = {
  GPT_IMAGE: ['GPT Image 1', '⚡'],
  GPT_IMAGE_HIGH: ['GPT Image 1 High', '⚡'],
  GPT_IMAGE_1_5: ['GPT Image 1.5', '⚡ 🆕'],
  GPT_IMAGE_1_5_HIGH: ['GPT Image 1.5 High', '⚡ 🆕'],
  'MIDJOURNEY-7': ['Midjourney 7', '⚡'],
  'MIDJOURNEY-6.1': ['Midjourney 6.1', '⚡'],
  'FLUX-pro': ['Flux 1.1 Pro', '⚡'],
  'FLUX-schnell': ['Flux Schnell'],
  'DALLE-3': ['DALL-E 3', '⚡'],
  IDEOGRAM: ['Ideogram 3', '⚡'],
  IDEOGRAM_TURBO: ['Ideogram 3 Turbo', '⚡'],
  'FLUX-ultra': ['Flux Ultra', '⚡'],
  'RECRAFT-v3': ['Recraft v3', '⚡'],
  GROK: ['Grok xAI', '⚡'],
  'FLUX-kontext-max': ['Flux Kontext Max', '⚡'],
  'GOOGLE-nano-banana': ['Google Nano Banana', '⚡'],
  'GOOGLE-nano-banana-pro': ['Google Nano Banana Pro', '⚡ 🆕'],
  'BYTEDANCE-seedream-4': ['Seedream 4.0', '⚡ 🆕'],
  'QWEN-lora': ['Qwen Lora', ' 🆕'],
} satisfies ModelNames;

/** The names of the models that make films, by id. */
export const videoModels = {
  'kling-v1.6/standard': ['KLING 1.6 Standard', ' ⚡️'],
  'kling-v1.5/pro': ['KLING 1.5 Pro', ' ⚡️'],
  'kling-v1.6/pro': ['KLING 1.6 Pro', ' ⚡️'],
  'kling-v2/master': ['KLING 2.0 Master', ' ⚡️'],
  'kling-v2.5-turbo/pro': ['KLING 2.5 Turbo Pro', ' ⚡️'],
  'kling-v2.6/pro': ['KLING 2.6 Pro', ' ⚡️ 🆕'],
  'kling-o1/standard': ['Kling O1', ' ⚡️ 🆕'],
  'veo-3.1': ['Veo 3.1', ' ⚡️'],
  'veo-3.1/fast': ['Veo 3.1 Fast', '⚡️'],
  'seedance-v1/lite': ['Seedance Lite', ' ⚡️'],
  'seedance-v1/pro': ['Seedance  Pro', ' ⚡️'],
  'sora-2': ['Sora 2', '⚡️ 🆕'],
  'sora-2/pro': ['Sora 2 Pro', '⚡️ 🆕'],
  'kling-v3/standard': ['Kling 3.0 Standard', ' ⚡️ 🆕'],
  'kling-v3/pro': ['Kling 3.0 Pro', ' ⚡️ 🆕'],
} satisfies ModelNames;

/** The names of the models for spoken calls, by id. */
export const realtimeModels = {
  'gpt-4o-mini-realtime': ['ChatGPT 4o mini'],
  'gpt-4o-realtime': ['ChatGPT 4o⚡'],
} satisfies ModelNames;

export type ChatModelId = keyof typeof chatModels;
export type ImageModelId = keyof typeof imageModels;
export type VideoModelId = keyof typeof videoModels;
export type RealtimeModelId = keyof typeof realtimeModels;

/**
 * What a model is used for. Assistants use chat models. The values are field names inside the local storage entry
 * `selected_tab_models`, so they must stay as they are.
 */
export type ModelKind = 'chat' | 'image' | 'video' | 'assistant' | 'realtime';

export const isChatModel = (id: string): id is ChatModelId => Object.hasOwn(chatModels, id);
export const isImageModel = (id: string): id is ImageModelId => Object.hasOwn(imageModels, id);
export const isVideoModel = (id: string): id is VideoModelId => Object.hasOwn(videoModels, id);
