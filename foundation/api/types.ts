// The records that the client and the service exchange, with the service's own names. Records that only one kind of
// request needs are defined beside the function that sends it.

// Plans

/** "zezir" is the plan that users know as Pro. */
export type PlanKey = 'standard' | 'premium' | 'zezir' | 'business';
/** The period for which the user buys a plan: "short" is 1 month, "medium" 3, "long" 6 and "yearly" 12 months. */
export type PeriodKey = 'short' | 'medium' | 'long' | 'yearly';
/**
 * Whether a payment counts as a new plan or as an upgrade of the current one. `getPurchaseType` and `orderOf` contain
 * the rules. For example, if a user with Standard has no requests left, Premium counts as "NEW" for them.
 */
export type PurchaseType = 'NEW' | 'UPGRADE';

/** The price of each plan for one month, in whole roubles or euros. Longer periods cost less per month. */
export type WebPrices = Partial<Record<PlanKey, { price: number }>>;

/** A row of the tariff list. The client stores the rows, and reads none of their fields. */
export type Tariff = Record<string, unknown>;

/** A way to pay. `payload` is "new_card", "new_sbp", or the service's name for a saved card or SBP account. */
export interface PaymentCard {
  text: string;
  payload: string;
}

/** The packages of requests on sale, and the user's saved cards. */
export interface ExtraRequestsOffer {
  extraRequests: { price: number; requestsCount: number }[];
  cards: PaymentCard[];
}

// The signed-in user

/** The user's plan, with its period and the requests that are left. */
export interface UserSubscription {
  type: PlanKey;
  /** Differs from `type` when the user chose a lower plan for the next period. */
  nextSubscriptionType?: PlanKey;
  subscriptionPeriodType: PeriodKey | 'trial';
  leftAnswersCount?: number | null;
  /** The start of the current period. */
  createdAt: string;
  /** The period's length in days. If this field is missing, the plan has no end. */
  daysActive?: number;
  isActive: boolean;
  autoRenewal?: boolean;
  /** True for a member of another user's business plan. */
  isDependentUser: boolean;
  /** The id of the account that owns the plan. */
  userId?: number;
}

/** What the user has told about themselves and the answers they want. */
export interface OnboardingAnswers {
  onboardingGoals?: string[] | null;
  onboardingExperience?: string | null;
  onboardingResponseLength?: string | null;
  onboardingStyle?: string | null;
  onboardingAboutUser?: string | null;
  onboardingCustomInstructions?: string | null;
}

/** The user's settings for making films. */
export interface VideoGenerationSettings {
  videoAspectRatio?: '16:9' | '9:16' | '1:1' | null;
  /** Durations are strings, in seconds. */
  videoDuration?: '5' | '10' | null;
  soraVideoDuration?: '4' | '8' | '12' | null;
  /** Null leaves the camera to the model. */
  videoCameraControl?: 'down_back' | 'forward_up' | 'left_turn_forward' | 'right_turn_forward' | null;
  seedanceCameraFixed?: boolean | null;
  isVideoAllowedToSendToBot?: boolean | null;
}

/** The colours of code blocks in answers. */
export type CodeBlockStyle = 'auto' | 'dark' | 'light';

/** The user's settings. Each can be missing. Most defaults are in one table in `settings/userSettings.ts`. */
export interface UserSettings extends OnboardingAnswers, VideoGenerationSettings {
  codeBlockStyle?: CodeBlockStyle | null;
  maxContextLength?: number | null;
  isStreamingActive?: boolean | null;
  isPotentialQuestionsActive?: boolean | null;
  isParsedLinks?: boolean | null;
  isShowContextLengthInfo?: boolean | null;
  isAllowedToShowCategory?: boolean | null;
  isSortedModels?: boolean | null;

  openaiTemperature?: number | null;
  claudeTemperature?: number | null;
  geminiTemperature?: number | null;
  perplexityTemperature?: number | null;
  grokTemperature?: number | null;
  deepseekTemperature?: number | null;
  qwenTemperature?: number | null;

  imageAspectRatio?: '16:9' | '9:16' | '1:1' | 'auto' | null;
  isPhotoAllowedToSendToBot?: boolean | null;
}

/** The signed-in user's account: names, plan and settings. */
export interface UserRecord {
  id: number;
  uuid: string;
  email?: string | null;
  /** The name that the user has chosen on the site. `firstname` is the name that the account had from the beginning. */
  firstnameWeb?: string | null;
  firstname?: string | null;
  avatar?: string | null;
  telegramId?: string | number | null;
  telegramUsername?: string | null;
  vkId?: string | number | null;
  createdAt: string;

  /** Missing if the user has no plan. */
  subscription?: UserSubscription;
  isManagedByBusiness: boolean;
  /** How many extra requests are left. They were bought as packages, or came from referrals. */
  extraRequestsCount?: number;
  /** The number of requests that a user without a plan has each month. */
  freeRequestsLimit?: number;
  assistantToken: number;
  /** How many tokens the user gets for one rouble. The answers of the user's assistants cost tokens. */
  assistantTokenCoefficient?: number;
  maxMessageContextLengthBySubscription?: number;

  currentChatModelWeb: string;
  currentChatImageModelWeb: string;
  currentChatImageEditModel?: string | null;
  currentChatVideoModelWeb?: string | null;
  /** True if the pictures that the user creates can appear in the public gallery. */
  isAgreeShareImages?: boolean;
  settings?: UserSettings;
}

/** How many requests the user has left: those of the plan, and extra ones that were bought or came from referrals. */
export interface AnswersCount {
  leftAnswersCount: number;
  extraRequestsCount: number;
  /** Null if the plan has no end. */
  endDate: string | null;
}

// Sign-in

/** The data that starts a sign-up with an e-mail address and a password. */
export interface RegisterRequest {
  email: string;
  password: string;
  isAdvertisingAccepted: boolean;
  /** Despite its name, the base address of the API, not of the site. */
  mainSiteUrl: string;
  utmSource: string;
  utmCampaign: string;
  connectBusiness: string;
}

/** The data that completes a sign-up, with the code from the e-mail. */
export interface RegisterVerifyRequest {
  email: string;
  /** The code from the e-mail. */
  token: string;
  connectBusiness?: string;
  syncToken?: string;
}

/**
 * The data that starts one sign-in with VK. The service keeps the secret that belongs to this data. Each new sign-in
 * needs new data.
 */
export interface VkAuthData {
  code_challenge: string;
  state: string;
  appId: string;
}

/** The response to a sign-in with VK or Google: the page to open next. */
export interface OAuthRedirectResult {
  redirectPath: string;
}

// Models

/** The addresses of a model's icon, one for each colour mode. */
export interface ModelIconUrls {
  light: string;
  dark: string;
}

/** What one use of a model costs, in requests of the user's plan. */
export interface ModelPrice {
  /** The cost as text, in the requested language. */
  count: string;
  /** The cost as a number of requests. Lists are sorted by this number. */
  countNumber?: number;
  /** The film's duration as text. A video model has a price for each duration. */
  duration?: string;
}

/**
 * A model that the user can choose. Of the optional fields, realtime models have none, and assistant models have only
 * `isNew`, `isInternetAccess` and `price`.
 */
export interface ModelInfo {
  model: string;
  title: string;
  developerCompany: string;
  /** The model's rating, from 1 to 6. */
  intelligence: number;
  isNew?: boolean;
  isInternetAccess?: boolean;
  isBasic?: boolean;
  price?: ModelPrice[] | null;
  description?: string;
  plans?: Record<'free' | PlanKey, boolean>;
  icon?: ModelIconUrls;
}

/** `actual` is the short list of current models. `all` contains every model, also the current ones. */
export interface ModelList {
  actual: ModelInfo[];
  all: ModelInfo[];
}

/** A text model in a section of `TextModelsGroup`. */
export interface GroupedTextModel {
  model: string;
  title: string;
  titleWithoutIcon: string;
  description: string;
  price: string;
  icon: ModelIconUrls;
  intelligence: number;
  /** The user must confirm the choice of this model. */
  isNeedExpensiveAttention: boolean;
}

/** The text models by section, such as the maker. The client only looks up models here, and shows no sections. */
export type TextModelsGroup = Record<string, { icon: ModelIconUrls; models: GroupedTextModel[] | null } | null>;
