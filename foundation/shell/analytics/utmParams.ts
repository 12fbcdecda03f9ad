// Reads from the address which campaign has brought the visitor, and keeps the campaign for later visits.
import { useEffect, useMemo } from 'react';
import { useSearchParams } from 'react-router';
import { CONNECT_BUSINESS_PARAM, SYNC_UTM_PREFIX } from '~/foundation/config/queryKeys';
import { localStore } from '~/foundation/native/storage';

/** The campaign that has brought the visitor, and an invitation to a business account if the address contains one. */
export interface UtmParams {
  utmSource: string;
  utmCampaign: string;
  /** The campaign and the invitation as a query string that begins with "?". Empty if there are none. */
  utmQuery: string;
  connectBusiness: string;
}

const UTM_SOURCE = 'utm_source';
const UTM_CAMPAIGN = 'utm_campaign';

/** Returns a parameter's value. A parameter that the address contains twice is ignored. */
function single(query: URLSearchParams, key: string): string {
  const values = query.getAll(key);
  return values.length === 1 ? (values[0] ?? '') : '';
}

/**
 * Returns the campaign from the address, or else the stored one. Source and campaign are looked up separately, so a new
 * source from the address can stand beside an old stored campaign. An invitation to a business account is read only
 * from the address, because it is never stored.
 */
export function readUtmParams(query: URLSearchParams, storage: Pick<Storage, 'getItem'>): UtmParams {
  const utmSource = single(query, UTM_SOURCE) || storage.getItem(UTM_SOURCE) || '';
  const utmCampaign = single(query, UTM_CAMPAIGN) || storage.getItem(UTM_CAMPAIGN) || '';
  const connectBusiness = single(query, CONNECT_BUSINESS_PARAM);
  const pairs = [
    [UTM_SOURCE, utmSource],
    [UTM_CAMPAIGN, utmCampaign],
    [CONNECT_BUSINESS_PARAM, connectBusiness],
  ].filter(([, value]) => value);
  const utmQuery = pairs.length > 0 ? `?${new URLSearchParams(pairs)}` : '';
  return { utmSource, utmCampaign, utmQuery, connectBusiness };
}

/**
 * Tells whether a campaign comes from a link that connects another account when the user signs in. If such a campaign
 * stayed in the browser after that, it would connect that account to the next user who signs up, and hide some buttons
 * on the next sign-in page, such as Telegram's.
 */
const isSyncSource = (value: string | null): boolean => value?.startsWith(SYNC_UTM_PREFIX) ?? false;

/**
 * Stores the campaign from the address for later visits, but never a campaign "sync_…". Also removes such a campaign if
 * an earlier release has stored it.
 */
export function keepUtmParams(query: URLSearchParams): void {
  if (isSyncSource(localStore.getItem(UTM_SOURCE))) localStore.removeItem(UTM_SOURCE);
  for (const key of [UTM_SOURCE, UTM_CAMPAIGN]) {
    const value = single(query, key);
    if (value && !isSyncSource(value)) localStore.setItem(key, value);
  }
}

/** Removes a campaign "sync_…" from the address of the page that a sign-out opens. */
export function removeSyncSource(query: URLSearchParams): void {
  if (isSyncSource(query.get(UTM_SOURCE))) query.delete(UTM_SOURCE);
}

/**
 * Returns the visitor's campaign, and an invitation to a business account if the address contains one. Stores only the
 * campaign for later visits.
 */
export function useUtmParams(): UtmParams {
  const [query] = useSearchParams();

  useEffect(() => keepUtmParams(query), [query]);

  return useMemo(() => readUtmParams(query, localStore), [query]);
}

/** Adds the campaign and the invitation to a link, which may already have a query. */
export const withUtmQuery = (link: string, utmQuery: string): string =>
  link.includes('?') ? link + utmQuery.replace('?', '&') : link + utmQuery;
