// The data that several areas of the service share. It is only in memory, and is lost when the service stops.
import { randomUUID } from 'node:crypto';
import type { HttpBindings } from '@hono/node-server';
import type { AnswerScript } from './answer/answerStream';
import { type ChatBook, createChatBook } from './chat/chatBook';
import { DEFAULT_MODELS } from './model/modelTables';
import { FREE_PLAN } from './payment/plans';
import type { RequestHistoryEntry, StoredMedia, UserRecord } from './types';

/** The settings of the demo service. */
export interface ServiceOptions {
  /** The code in each confirmation e-mail. */
  confirmationCode: string;
  demoPassword: string;
  /** Turns on /control, with which tests delay, replace or cut off responses. */
  control: boolean;
  /**
   * Receives one line for each e-mail, with the recipient and the code or link, because the demo service can't send
   * e-mails.
   */
  deliverEmail: (text: string) => void;
}

/** An account: its user record, chats, gallery and other data. */
export interface Account {
  user: UserRecord;
  /** Missing if the user signs in through another site. */
  passwordHash?: string;
  freeRequestsUsed: number;
  requestHistory: RequestHistoryEntry[];
  /** The members of this owner's business plan: the id of each account and its request limit. Null means no limit. */
  members: Map<number, number | null>;
  businessOwnerId?: number;
  referralsCount: number;
  referralBonus: number;
  referrerId?: number;
  chatBook: ChatBook;
  /** Pictures and films, newest first. */
  gallery: StoredMedia[];
}

/** The name and text of an uploaded document. */
export interface StoredDocument {
  name: string;
  text: string;
}

/** The bytes of a picture, and their media type. */
export interface StoredPicture {
  type: string;
  bytes: Uint8Array<ArrayBuffer>;
}

/**
 * The data that several areas of the demo service share: accounts, sessions, pictures and documents. Other data, such
 * as payments, is kept by the routes that use it.
 */
export interface ServiceState {
  options: ServiceOptions;
  accounts: Map<number, Account>;
  /** The account's id for each session token. */
  sessions: Map<string, number>;
  pictures: Map<string, StoredPicture>;
  documents: Map<string, StoredDocument>;
  nextAccountId: number;
  /** The answers that tests have set, the newest first. */
  answerScripts: AnswerScript[];
}

/** The types of what a route finds in Hono's context, such as the signed-in account. */
export interface ServiceEnv {
  Variables: { account: Account };
  /** Node.js's own request and response. Missing if the service is called without a server, as in unit tests. */
  Bindings: Partial<HttpBindings>;
}

const FIRST_ACCOUNT_ID = 1000;

export function createState(options: ServiceOptions): ServiceState {
  return {
    options,
    accounts: new Map(),
    sessions: new Map(),
    pictures: new Map(),
    documents: new Map(),
    nextAccountId: FIRST_ACCOUNT_ID,
    answerScripts: [],
  };
}

export function createAccount(state: ServiceState, fields: Partial<UserRecord>, passwordHash?: string): Account {
  const id = fields.id ?? state.nextAccountId;
  state.nextAccountId = Math.max(state.nextAccountId, id + 1);
  const account: Account = {
    user: {
      uuid: randomUUID(),
      createdAt: new Date().toISOString(),
      extraRequestsCount: 0,
      freeRequestsLimit: FREE_PLAN.requests,
      isManagedByBusiness: false,
      assistantToken: 0,
      assistantTokenCoefficient: 10,
      ...DEFAULT_MODELS,
      maxMessageContextLengthBySubscription: FREE_PLAN.messageLength,
      isAgreeShareImages: false,
      settings: { isStreamingActive: true, isShowContextLengthInfo: true, isSortedModels: false },
      ...fields,
      id,
    },
    passwordHash,
    freeRequestsUsed: 0,
    requestHistory: [],
    members: new Map(),
    referralsCount: 0,
    referralBonus: 0,
    chatBook: createChatBook(),
    gallery: [],
  };
  state.accounts.set(id, account);
  return account;
}

/** Returns the first account whose user record matches. */
export function findAccount(state: ServiceState, matches: (user: UserRecord) => boolean): Account | undefined {
  for (const account of state.accounts.values()) if (matches(account.user)) return account;
}

export function findByEmail(state: ServiceState, email: string): Account | undefined {
  return findAccount(state, (user) => user.email === email);
}
