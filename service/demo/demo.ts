// Creates the demo accounts with their plans and histories: one for a person, and one for a company with its members.
import { hashPassword } from '../account/password';
import { givePlan } from '../payment/plans';
import { createAccount, type ServiceState } from '../state';
import type { RequestHistoryEntry } from '../types';
import { addDemoChats } from './demoChats';
import { addDemoGallery } from './demoGallery';

/** The e-mail address of the demo account with a personal plan. */
export const DEMO_EMAIL = 'demo@tavrin.example';
/** The e-mail address of the account that owns the demo company's business plan. */
export const TEAM_EMAIL = 'team@tavrin.example';

const MINUTE_MS = 60 * 1000;
const HOUR_MS = 60 * MINUTE_MS;
const DAY_MS = 24 * HOUR_MS;
const DAYS_OF_HISTORY = 90;

const PLAN = 'SUB_REQUESTS';
const EXTRA = 'EXTRA_REQUESTS';

/**
 * The requests that the demo user has spent in each period of 24 hours, the latest period first. The periods are
 * repeated until the history is long enough. `minutesBefore` counts back from the end of the period.
 */
const DAYS: [
  minutesBefore: number,
  type: RequestHistoryEntry['type'],
  count: number,
  source: typeof PLAN | typeof EXTRA,
][][] = [
  [
    [14, 'text', 3, PLAN],
    [21, 'text', 1, PLAN],
    [187, 'photo', 12, PLAN],
    [540, 'text', 4, PLAN],
  ],
  [
    [95, 'video', 80, EXTRA],
    [131, 'photo', 12, PLAN],
  ],
  [
    [42, 'text', 2, PLAN],
    [49, 'text', 6, PLAN],
    [53, 'text', 6, PLAN],
    [318, 'realtime', 15, PLAN],
    [612, 'text', 1, PLAN],
  ],
  [],
  [[233, 'text', 9, PLAN]],
];

function pastRequests(): RequestHistoryEntry[] {
  const now = Date.now();
  return Array.from({ length: DAYS_OF_HISTORY }, (_, day) => DAYS[day % DAYS.length] ?? []).flatMap((requests, day) =>
    requests.map(([minutesBefore, type, count, source]) => ({
      createdAt: new Date(now - day * DAY_MS - minutesBefore * MINUTE_MS).toISOString(),
      type,
      count,
      source,
    })),
  );
}

const MEMBERS = [
  { email: 'anna@tavrin.example', firstname: 'Anna', telegramUsername: 'anna_designs', limit: 1500 },
  { email: 'boris@tavrin.example', firstname: 'Boris', limit: null },
  { email: 'chen.accounting@tavrin.example', firstname: 'Chen', telegramUsername: 'chen_counts', limit: 300 },
];

/**
 * Creates the accounts. The person and the company's owner have even ids, because the client shows the onboarding
 * dialog to users with odd ids. They have a linked Telegram account, because otherwise a dialog would offer to connect
 * one.
 */
export async function createDemoAccounts(state: ServiceState): Promise<void> {
  const passwordHash = await hashPassword(state.options.demoPassword);
  const person = createAccount(
    state,
    {
      id: 1000,
      email: DEMO_EMAIL,
      firstname: 'Demo',
      createdAt: new Date(Date.now() - DAYS_OF_HISTORY * DAY_MS).toISOString(),
      telegramId: '100000001',
      telegramUsername: 'tavrin_demo',
      extraRequestsCount: 250,
      assistantToken: 5000,
    },
    passwordHash,
  );
  givePlan(person.user, 'premium', 'medium');
  person.requestHistory = pastRequests();
  person.referralsCount = 4;
  person.referralBonus = 1125;
  addDemoChats(person.chatBook);
  addDemoGallery(state, person);

  const owner = createAccount(
    state,
    {
      id: 1002,
      email: TEAM_EMAIL,
      firstname: 'Team',
      telegramId: '100000002',
      telegramUsername: 'tavrin_team',
    },
    passwordHash,
  );
  givePlan(owner.user, 'business', 'yearly');
  for (const { limit, ...fields } of MEMBERS) {
    const member = createAccount(state, fields, passwordHash);
    member.businessOwnerId = owner.user.id;
    owner.members.set(member.user.id, limit);
  }
}
