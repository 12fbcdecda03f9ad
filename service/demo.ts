// The account that is there from the start, with a plan and a past.
import { addDemoChats } from './demoChats';
import { addDemoGallery } from './demoGallery';
import { hashPassword } from './password';
import { givePlan } from './plans';
import { createAccount, type ServiceState } from './state';
import type { RequestHistoryEntry } from './types';

export const DEMO_EMAIL = 'demo@tavrin.example';

const HOUR_MS = 60 * 60 * 1000;

/** Every ninth hour something was asked, backwards from now. */
function pastRequests(): RequestHistoryEntry[] {
  const kinds: Omit<RequestHistoryEntry, 'createdAt'>[] = [
    { type: 'text', count: 3, source: 'SUB_REQUESTS' },
    { type: 'text', count: 1, source: 'SUB_REQUESTS' },
    { type: 'photo', count: 12, source: 'SUB_REQUESTS' },
    { type: 'text', count: 4, source: 'SUB_REQUESTS' },
    { type: 'video', count: 80, source: 'EXTRA_REQUESTS' },
    { type: 'realtime', count: 15, source: 'SUB_REQUESTS' },
  ];
  return Array.from({ length: 120 }, (_, index) => ({
    createdAt: new Date(Date.now() - (index * 9 + 1) * HOUR_MS).toISOString(),
    ...(kinds[index % kinds.length] as (typeof kinds)[number]),
  }));
}

export async function createDemoAccount(state: ServiceState): Promise<void> {
  // An even id with Telegram linked: no questionnaire and no offer opens by itself.
  const account = createAccount(state, {
    email: DEMO_EMAIL,
    firstname: 'Demo',
    createdAt: new Date(Date.now() - 60 * 24 * HOUR_MS).toISOString(),
    telegramId: '100000001',
    telegramUsername: 'tavrin_demo',
    extraRequestsCount: 250,
    assistantToken: 5000,
  });
  givePlan(account.user, 'premium', 'medium');
  account.requestHistory = pastRequests();
  addDemoChats(account.chatBook);
  addDemoGallery(state, account);
  account.passwordHash = await hashPassword(state.options.demoPassword);
}
