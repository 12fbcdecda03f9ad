// The models that the service offers, with their properties. models.ts sends them to the client.
import type { PlanKey, UserRecord } from '../types';

/** The number of requests that an answer or a picture costs. For films, the cost for each duration in seconds. */
export type Cost = number | Record<number, number>;

/** The properties of a text, image or video model, such as its name and cost. */
export interface ModelFacts {
  id: string;
  name: string;
  /** Each model with ⚡ costs more than one request. 🆕 marks new models. */
  marks: string;
  maker: string;
  intelligence: number;
  cost: Cost;
  /** A key of the product's "chat_models" texts, or of OWN_DESCRIPTIONS. */
  description: string;
  isCurrent: boolean;
}

/**
 * The free plan includes the models whose answer, picture or film costs at most `FREE_COST` requests. `STANDARD_COST`
 * is the limit of the standard plan.
 */
const FREE_COST = 15;
const STANDARD_COST = 100;

/** Returns the cost of an answer or a picture, or of the cheapest film. */
export function lowestCost({ cost }: ModelFacts): number {
  return typeof cost === 'number' ? cost : Math.min(...Object.values(cost));
}

/** Tells for each plan whether it includes the model. */
export function plansWithModel(facts: ModelFacts): Record<PlanKey | 'free', boolean> {
  const cost = lowestCost(facts);
  return { free: cost <= FREE_COST, standard: cost <= STANDARD_COST, premium: true, zezir: true, business: true };
}

type Row = [
  id: string,
  name: string,
  marks: string,
  maker: string,
  intelligence: number,
  cost: Cost,
  description: string,
  isCurrent: boolean,
];

function factsOf([id, name, marks, maker, intelligence, cost, description, isCurrent]: Row): ModelFacts {
  return { id, name, marks, maker, intelligence, cost, description, isCurrent };
}

const TEXT_ROWS: Row[] = [
  ['o3-mini', 'o3 mini', '⚡', 'OpenAI', 4, 3, 'earlier', false],
  ['o3-mini-high', 'o3 mini high', '⚡', 'OpenAI', 4, 6, 'earlier', false],
  ['gpt-3.5-turbo', 'ChatGPT 3.5', '', 'OpenAI', 1, 1, 'earlier', false],
  ['gpt-4', 'ChatGPT 4', '⚡', 'OpenAI', 3, 20, 'earlier', false],
  ['gpt-4-turbo', 'ChatGPT 4 Turbo', '⚡', 'OpenAI', 3, 10, 'earlier', false],
  ['gpt-4o', 'ChatGPT 4o', '⚡', 'OpenAI', 3, 3, 'gpt_4o_description', true],
  ['gpt-4.1', 'GPT-4.1', '⚡', 'OpenAI', 4, 3, 'gpt_4_1_description', true],
  ['gpt-5.1', 'GPT-5.1', '⚡', 'OpenAI', 5, 4, 'gpt_5_1_description', true],
  ['gpt-5.1-high', 'GPT-5.1 High', '⚡', 'OpenAI', 5, 10, 'gpt_5_1_high_description', false],
  ['gpt-5.2', 'GPT-5.2', '⚡', 'OpenAI', 5, 4, 'gpt_5_2_description', true],
  ['gpt-5.2-high', 'GPT-5.2 High', '⚡', 'OpenAI', 6, 12, 'gpt_5_2_high_description', true],
  ['gpt-4o-mini', 'ChatGPT 4o mini', '', 'OpenAI', 2, 1, 'gpt_4o_mini_description', false],
  ['claude-3-haiku', 'Claude Haiku 3', '', 'Anthropic', 2, 1, 'earlier', false],
  ['claude-4.5-haiku', 'Claude Haiku 4.5', '', 'Anthropic', 3, 1, 'claude_haiku_description', true],
  ['claude-3-sonnet', 'Claude Sonnet 4.5', '⚡', 'Anthropic', 4, 4, 'claude_sonnet_description', false],
  ['claude-3-sonnet-high', 'Claude Sonnet High 4.5', '⚡', 'Anthropic', 5, 12, 'claude_sonnet_high_description', false],
  ['claude-4.6-sonnet', 'Claude Sonnet 4.6', '⚡', 'Anthropic', 5, 4, 'claude_sonnet_description', true],
  [
    'claude-4.6-sonnet-high',
    'Claude Sonnet High 4.6',
    '⚡',
    'Anthropic',
    5,
    12,
    'claude_sonnet_high_description',
    true,
  ],
  ['claude-3-opus', 'Claude Opus 4.1', '⚡', 'Anthropic', 5, 40, 'claude_opus_description', false],
  ['claude-4.5-opus', 'Claude Opus 4.5', '⚡', 'Anthropic', 6, 25, 'claude_opus_4_5_description', false],
  ['claude-4.6-opus', 'Claude Opus 4.6', '⚡', 'Anthropic', 6, 25, 'claude_opus_4_5_description', true],
  ['gemini-1.5-flash', 'Gemini 1.5 Flash', '', 'Google', 1, 1, 'earlier', false],
  ['gemini-1.5-pro', 'Gemini 1.5 Pro', '⚡', 'Google', 3, 6, 'earlier', false],
  ['o1-preview', 'o1 preview', '⚡', 'OpenAI', 4, 40, 'earlier', false],
  ['o1', 'o1', '⚡', 'OpenAI', 4, 40, 'earlier', false],
  ['o1-mini', 'o1 mini', '⚡', 'OpenAI', 3, 8, 'earlier', false],
  ['perplexity', 'Perplexity', '', 'Perplexity', 3, 3, 'perplexity_description', true],
  ['perplexity-pro', 'Perplexity Pro', '⚡', 'Perplexity', 4, 8, 'perplexity_pro_description', true],
  ['grok', 'Grok 4.1 xAI', '⚡', 'xAI', 5, 5, 'grok_description', true],
  ['deepseek', 'DeepSeek-R1', '', 'DeepSeek', 3, 1, 'deepseek_description', false],
  ['deepseek-v3.2', 'DeepSeek-V3.2', '🆕', 'DeepSeek', 4, 1, 'deepseek_description', true],
  ['gpt-4o-search-preview', 'GPT-4o Search', '⚡', 'OpenAI', 3, 8, 'gpt_4o_search_description', true],
  [
    'gpt-4o-mini-search-preview',
    'ChatGPT 4o mini search',
    '⚡',
    'OpenAI',
    2,
    5,
    'gpt_4o_mini_search_description',
    false,
  ],
  ['gemini-flash', 'Gemini 2.0 Flash', '', 'Google', 2, 1, 'gemini_flash_description', false],
  ['gemini-pro', 'Gemini 2.5 Pro', '⚡', 'Google', 4, 5, 'gemini_pro_description', false],
  ['gemini-3-pro', 'Gemini 3.0 Pro', '⚡', 'Google', 5, 6, 'gemini_3_pro_description', false],
  ['gemini-3.1-pro', 'Gemini 3.1 Pro', '⚡🆕', 'Google', 6, 6, 'gemini_3_pro_description', true],
  ['gemini-3-flash', 'Gemini 3.0 Flash', '⚡', 'Google', 4, 2, 'gemini_3_flash_description', true],
  ['gemini-2-flash-search', 'Gemini 2.0 Flash Search', '', 'Google', 2, 3, 'gemini_flash_description', false],
  ['gemini-3-pro-search', 'Gemini 3.0 Pro Search', '', 'Google', 5, 9, 'gemini_3_pro_description', true],
  ['gemini-3-flash-search', 'Gemini 3.0 Flash Search', '', 'Google', 4, 4, 'gemini_3_flash_description', true],
  ['o3', 'o3', '⚡', 'OpenAI', 5, 4, 'o3_description', false],
  ['gpt-5-pro', 'GPT-5 Pro', '⚡', 'OpenAI', 6, 150, 'gpt_5_pro_description', true],
  ['o4-mini', 'o4-mini', '⚡', 'OpenAI', 4, 3, 'o4_mini_description', true],
  ['o4-mini-high', 'o4-mini high', '⚡', 'OpenAI', 5, 6, 'o4_mini_high_description', false],
  ['gpt-4.1-nano', 'GPT-4.1 nano', '', 'OpenAI', 2, 1, 'gpt_4_1_nano_description', true],
  ['gpt-4.1-mini', 'GPT-4.1 mini', '', 'OpenAI', 3, 1, 'gpt_4_1_mini_description', true],
  ['o3-pro', 'o3-pro', '⚡', 'OpenAI', 6, 100, 'gpt_o3_pro_description', false],
  ['o4-mini-deep-research', 'o4-mini Deep Research', '⚡', 'OpenAI', 5, 60, 'o4_mini_deep_research_description', true],
  ['qwen3-thinking-2507', 'Qwen3', '', 'Alibaba Cloud', 4, 2, 'qwen', false],
  ['qwen3-max', 'Qwen3 Max', '🆕', 'Alibaba Cloud', 5, 3, 'qwen', true],
  ['qwen3.5', 'Qwen3.5', '', 'Alibaba Cloud', 4, 1, 'qwen', false],
  ['qwen3.5-plus', 'Qwen3.5 Plus', '🆕', 'Alibaba Cloud', 5, 2, 'qwen', true],
];

const IMAGE_ROWS: Row[] = [
  ['GPT_IMAGE', 'GPT Image 1', '⚡', 'OpenAI', 4, 15, 'gpt_image_description', false],
  ['GPT_IMAGE_HIGH', 'GPT Image 1 High', '⚡', 'OpenAI', 5, 50, 'gpt_image_high_description', false],
  ['GPT_IMAGE_1_5', 'GPT Image 1.5', '⚡🆕', 'OpenAI', 4, 12, 'gpt_image_1_5_description', true],
  ['GPT_IMAGE_1_5_HIGH', 'GPT Image 1.5 High', '⚡🆕', 'OpenAI', 5, 40, 'gpt_image_1_5_high_description', true],
  ['MIDJOURNEY-7', 'Midjourney 7', '⚡', 'Midjourney', 5, 20, 'midjourney_7_description', true],
  ['MIDJOURNEY-6.1', 'Midjourney 6.1', '⚡', 'Midjourney', 4, 20, 'midjourney_description', false],
  ['FLUX-pro', 'Flux 1.1 Pro', '⚡', 'Flux', 4, 10, 'flux_pro_description', false],
  ['FLUX-schnell', 'Flux Schnell', '', 'Flux', 2, 2, 'flux_schnell_description', true],
  ['FLUX-ultra', 'Flux Ultra', '⚡', 'Flux', 4, 12, 'flux_ultra_description', true],
  ['DALLE-3', 'DALL-E 3', '⚡', 'OpenAI', 2, 10, 'earlier', false],
  ['IDEOGRAM', 'Ideogram 3', '⚡', 'Ideogram', 4, 8, 'ideogram_description', true],
  ['IDEOGRAM_TURBO', 'Ideogram 3 Turbo', '⚡', 'Ideogram', 3, 4, 'ideogram_turbo_description', false],
  ['RECRAFT-v3', 'Recraft v3', '⚡', 'Recraft', 4, 20, 'recraft_v3_description', true],
  ['GROK', 'Grok xAI', '⚡', 'xAI', 3, 10, 'grok_image_description', true],
  ['FLUX-kontext-max', 'Flux Kontext Max', '⚡', 'Flux', 5, 30, 'flux_kontext_max', true],
  [
    'GOOGLE-nano-banana-pro',
    'Google Nano Banana Pro',
    '⚡🆕',
    'Google',
    5,
    60,
    'google_nano_banana_description_pro',
    true,
  ],
  ['GOOGLE-nano-banana', 'Google Nano Banana', '⚡', 'Google', 4, 15, 'google_nano_banana_description', true],
  ['BYTEDANCE-seedream-4', 'Seedream 4.0', '⚡🆕', 'ByteDance', 4, 12, 'seed_dream_4_description', true],
  ['QWEN-lora', 'Qwen Lora', '🆕', 'Alibaba Cloud', 3, 12, 'qwen', true],
];

/** Add new durations also to `filmOrderSchema` in service/media/video.ts. */
const VIDEO_ROWS: Row[] = [
  ['kling-v1.6/standard', 'KLING 1.6 Standard', '⚡', 'Kling', 3, { 5: 60, 10: 120 }, 'kling_standard', false],
  ['kling-v1.5/pro', 'KLING 1.5 Pro', '⚡', 'Kling', 3, { 5: 250, 10: 500 }, 'kling_pro', false],
  ['kling-v1.6/pro', 'KLING 1.6 Pro', '⚡', 'Kling', 3, { 5: 250, 10: 500 }, 'kling_pro', false],
  ['kling-v2/master', 'KLING 2.0 Master', '⚡', 'Kling', 5, { 5: 600 }, 'kling_master', false],
  ['kling-v2.5-turbo/pro', 'KLING 2.5 Turbo Pro', '⚡', 'Kling', 4, { 5: 150, 10: 300 }, 'kling_turbo_pro', true],
  ['kling-v2.6/pro', 'KLING 2.6 Pro', '⚡🆕', 'Kling', 5, { 5: 300, 10: 600 }, 'kling_pro_26', true],
  ['kling-o1/standard', 'Kling O1', '⚡🆕', 'Kling', 4, { 5: 180, 10: 360 }, 'kling_pro_26', true],
  ['veo-3.1', 'Veo 3.1', '⚡', 'Veo', 6, { 8: 1250 }, 'veo3', true],
  ['veo-3.1/fast', 'Veo 3.1 Fast', '⚡', 'Veo', 5, { 8: 500 }, 'veo3_fast', true],
  ['seedance-v1/lite', 'Seedance Lite', '⚡', 'ByteDance', 3, { 5: 80, 10: 160 }, 'seedance_lite', true],
  ['seedance-v1/pro', 'Seedance Pro', '⚡', 'ByteDance', 4, { 5: 300, 10: 600 }, 'seedance_pro', true],
  ['sora-2', 'Sora 2', '⚡🆕', 'OpenAI', 5, { 4: 170, 8: 340, 12: 510 }, 'sora', true],
  ['sora-2/pro', 'Sora 2 Pro', '⚡🆕', 'OpenAI', 6, { 4: 850, 8: 1700, 12: 2550 }, 'sora_pro', true],
  ['kling-v3/standard', 'Kling 3.0 Standard', '⚡🆕', 'Kling', 5, { 5: 600 }, 'kling_master', true],
  ['kling-v3/pro', 'Kling 3.0 Pro', '⚡🆕', 'Kling', 6, { 5: 600 }, 'kling_master', true],
];

/** The models that answer questions in chats. */
export const TEXT_MODELS = TEXT_ROWS.map(factsOf);
/** The models that make pictures. */
export const IMAGE_MODELS = IMAGE_ROWS.map(factsOf);
/** The models that make films. */
export const VIDEO_MODELS = VIDEO_ROWS.map(factsOf);

/** The models that the user can choose for an assistant. */
export const ASSISTANT_MODEL_IDS = ['gpt-4o', 'gpt-4o-mini', 'gpt-4.1', 'gpt-4.1-mini'];

/** The models for voice calls. */
export const REALTIME_MODELS = [
  { model: 'gpt-4o-realtime', title: 'ChatGPT 4o⚡', intelligence: 4, developerCompany: 'OpenAI' },
  { model: 'gpt-4o-mini-realtime', title: 'ChatGPT 4o mini', intelligence: 2, developerCompany: 'OpenAI' },
];

/** The models that search the internet for their answers. */
export const SEARCH_MODEL_IDS = new Set([
  'perplexity',
  'perplexity-pro',
  'gpt-4o-search-preview',
  'gpt-4o-mini-search-preview',
  'o4-mini-deep-research',
  'gemini-2-flash-search',
  'gemini-3-pro-search',
  'gemini-3-flash-search',
]);

/** Tells whether a model shows its reasoning before the answer. */
export function isReasoningModel(id: string): boolean {
  return /^o\d|^deepseek$|-high$|-pro$|thinking/.test(id) && !SEARCH_MODEL_IDS.has(id);
}

/** The answers of these models take too long for a single request, so the client polls for them. */
export const SLOW_MODEL_IDS = new Set(['o3-pro', 'gpt-5-pro']);

/**
 * Model descriptions that are missing in the product's "chat_models" texts. A model's `description` field contains
 * the key, and several models can share one.
 */
export const OWN_DESCRIPTIONS: Record<string, [en: string, ru: string]> = {
  earlier: [
    'An earlier model, kept for those who are used to it',
    'Модель прошлых лет, оставлена для тех, кто к ней привык',
  ],
  qwen: [
    'A versatile model from Alibaba Cloud with a good balance of speed and quality',
    'Универсальная модель от Alibaba Cloud: хороший баланс скорости и качества',
  ],
};

/** The models that are selected in a new account. */
export const DEFAULT_MODELS = {
  currentChatModelWeb: 'gpt-4.1-mini',
  currentChatImageModelWeb: 'FLUX-schnell',
  currentChatImageEditModel: 'GOOGLE-nano-banana',
  currentChatVideoModelWeb: 'seedance-v1/lite',
} satisfies Partial<UserRecord>;
