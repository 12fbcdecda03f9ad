import type { UserRecord } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';

/** Nothing is paid without a receipt, and somebody has to get it: an account may have no address, or an empty one. */
export const receiptEmailOf = (user: Pick<UserRecord, 'email'> | undefined): string =>
  user?.email || appConfig.SUPPORT_EMAIL;
