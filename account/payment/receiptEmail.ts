import type { UserRecord } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';

/**
 * Returns the e-mail address that a payment needs for its receipt: the user's, or our support's if the user has none.
 */
export const receiptEmailOf = (user: Pick<UserRecord, 'email'> | undefined): string =>
  user?.email || appConfig.SUPPORT_EMAIL;
