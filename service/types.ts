// The service's records as they travel in JSON.
export type PlanKey = 'standard' | 'premium' | 'zezir' | 'business';
export type PaidPeriod = 'short' | 'medium' | 'long' | 'yearly';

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
  /** The account that owns the plan: a business member reads its owner's id here. */
  userId: number;
}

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
  /** Absent without a plan. */
  subscription?: Subscription;
  settings: Record<string, unknown>;
}

export interface RequestHistoryEntry {
  createdAt: string;
  type: 'text' | 'photo' | 'video' | 'realtime';
  count: number;
  source: 'SUB_REQUESTS' | 'EXTRA_REQUESTS';
}

/** Addresses of a picture in light ink (for dark pages) and in dark ink (for light pages). */
export interface IconAddresses {
  light: string;
  dark: string;
}
