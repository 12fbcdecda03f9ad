import { withUtmQuery } from '~/foundation/shell/analytics/utmParams';

/**
 * Builds a link between the sign-in and the sign-up page. The link contains the typed e-mail and the UTM parameters.
 */
export function buildAuthLink(path: '/auth/sign-in' | '/auth/sign-up', email: string, utmQuery: string): string {
  return withUtmQuery(email ? `${path}?email=${encodeURIComponent(email)}` : path, utmQuery);
}
