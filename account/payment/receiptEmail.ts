import type { UserRecord } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';

/**
 * Returns the address for a payment's receipt: the user's e-mail, or our support's address if the user has no e-mail.
 */
export const receiptEmailOf = (user: Pick<UserRecord, 'email'> | undefined): string =>
  user?.email || appConfig.SUPPORT_EMAIL;
