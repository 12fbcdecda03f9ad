import { withUtmQuery } from '~/foundation/shell/analytics/utmParams';

/**
 * Returns the address of the sign-in or the sign-up page. It contains the e-mail that the user has typed, and the UTM
 * parameters.
 */
export function buildAuthLink(path: '/auth/sign-in' | '/auth/sign-up', email: string, utmQuery: string): string {
  return withUtmQuery(email ? `${path}?email=${encodeURIComponent(email)}` : path, utmQuery);
}
