import { withUtmQuery } from '~/foundation/shell/analytics/utmParams';

/** A link between sign-in and sign-up that takes the typed e-mail and the campaign along. */
export function buildAuthLink(path: '/auth/sign-in' | '/auth/sign-up', email: string, utmQuery: string): string {
  return withUtmQuery(email ? `${path}?email=${encodeURIComponent(email)}` : path, utmQuery);
}
