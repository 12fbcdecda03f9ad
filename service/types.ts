// The types of the records that the service sends as JSON.

/** The key of a paid plan. "zezir" is the plan that users know as Pro. */
export type PlanKey = 'standard' | 'premium' | 'zezir' | 'business';

/** A period of 1, 3, 6 or 12 months. */
export type PaidPeriod = 'short' | 'medium' | 'long' | 'yearly';

/** The plan of a user, with its period and the number of requests that are left. */
export interface Subscription {
  type: PlanKey;
  nextSubscriptionType: PlanKey;
  subscriptionPeriodType: PaidPeriod | 'trial';
  leftAnswersCount: number;
  daysActive: number;
  createdAt: string;
  autoRenewal: boolean;
  isActive: boolean;
  isDependentUser: boolean;
  /** The id of the account that owns the plan. For a member of a business, it is the owner's id. */
  userId: number;
}

/** The user's profile, plan and settings. */
export interface UserRecord {
  id: number;
  uuid: string;
  email?: string;
  firstnameWeb?: string;
  firstname?: string;
  avatar?: string;
  telegramId?: string;
  telegramUsername?: string;
  vkId?: string;
  createdAt: string;
  extraRequestsCount: number;
  freeRequestsLimit: number;
  isManagedByBusiness: boolean;
  assistantToken: number;
  assistantTokenCoefficient: number;
  currentChatModelWeb: string;
  currentChatImageModelWeb: string;
  currentChatImageEditModel: string;
  currentChatVideoModelWeb: string;
  maxMessageContextLengthBySubscription: number;
  isAgreeShareImages: boolean;
  /** Missing if the user has no plan. */
  subscription?: Subscription;
  settings: Record<string, unknown>;
}

/** An answer, picture, film or call, and how many requests of the user's plan or package it has cost. */
export interface RequestHistoryEntry {
  createdAt: string;
  type: 'text' | 'photo' | 'video' | 'realtime';
  count: number;
  source: 'SUB_REQUESTS' | 'EXTRA_REQUESTS';
}

/**
 * A picture or film of an account, as `mediaType` tells. A film's `videoUrl` is empty until the film is finished, and
 * pictures have none.
 */
export interface StoredMedia {
  id: number;
  mediaType: 'image' | 'video';
  prompt: string;
  createdAt: string;
  aspectRatio: string;
  isFavorite: boolean;
  imageUrl?: string;
  imageUrl500px?: string;
  imageGenerationType?: string;
  buttons?: string[];
  buttonId?: number;
  originalFile?: { uploadUrl: string };
  secondOriginalFile?: { uploadUrl: string };
  thirdOriginalFile?: { uploadUrl: string };
  fourthOriginalFile?: { uploadUrl: string };
  videoUrl?: string;
  previewUrl?: string;
  videoGenerationType?: string;
  generationType?: string;
  status?: 'IN_PROGRESS' | 'COMPLETED';
  duration?: number;
}

/** The addresses of an icon: a light one for dark mode, and a dark one for light mode. */
export interface IconAddresses {
  light: string;
  dark: string;
}

/** A file that came with a message. */
interface AttachmentRecord {
  uploadUrl: string;
  type: 'FILE' | 'IMAGE';
  name: string;
}

/** A question or an answer in a chat. */
export interface MessageRecord {
  id: number;
  text: string;
  type: 'assistant' | 'user';
  model: string;
  files?: AttachmentRecord[];
  createdAt: string;
}

/** A saved prompt, from the service or from the user. */
export interface PromptRecord {
  id: number;
  text: string;
  textEn: string;
  isCommon: boolean;
  category: string;
}

/** A document or web page that an assistant uses for its answers. */
export interface AssistantSource {
  id: number;
  name: string;
  fileUrl: string;
  /** The address of a web page. Missing for a document. */
  url?: string;
}

/** An assistant that the user has created, with its settings. */
export interface AssistantRecord {
  id: number;
  /** The id of the assistant's chat. */
  chatContextId: number;
  name: string;
  instructions: string;
  model: string;
  telegramToken: string;
  telegramBotName: string | null;
  isTelegramBotActive: boolean;
  isRecognizeActive: boolean;
  maxRequestCount: number;
  threadTtlDays: number;
  startAssistantMessage: string;
  telegramAccessIds: string[];
  calendarEmail: string | null;
  calendarToken: string | null;
  timezone: string;
  isCalendarActive: boolean;
  files: AssistantSource[];
}

/** A chat as the client gets it. */
export interface ChatRecord {
  id: number;
  title: string;
  model: string;
  /** Missing if the chat is in no folder. */
  folderId?: number;
  promtId: number | null;
  promt: PromptRecord | null;
  category: string;
  /** Where the chat was created: 1 is this site, 2 the browser extension. */
  from: 1 | 2;
  isPinned: boolean;
  isHideButtons: boolean;
  pluginType: string | null;
  assistant: AssistantRecord | null;
  messages: MessageRecord[];
}

/** A folder as the client gets it, with the first page of its chats. */
export interface FolderRecord {
  id: number;
  name: string;
  model: string | null;
  promtId: number | null;
  promt: PromptRecord | null;
  chats: ChatRecord[];
}
