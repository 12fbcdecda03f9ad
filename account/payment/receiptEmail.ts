import type { UserRecord } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';

/** Returns where the receipt goes. Each payment needs an address, but an account's e-mail can be missing or empty. */
export const receiptEmailOf = (user: Pick<UserRecord, 'email'> | undefined): string =>
  user?.email || appConfig.SUPPORT_EMAIL;
