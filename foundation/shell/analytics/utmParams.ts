// Where a visitor came from: taken from the address, kept for later visits.
import { useEffect, useMemo } from 'react';
import { useSearchParams } from 'react-router';
import { CONNECT_BUSINESS_PARAM, SYNC_UTM_PREFIX } from '~/foundation/config/queryKeys';
import { localStore } from '~/foundation/native/storage';
import { userStore } from '../user';

export interface UtmParams {
  utmSource: string;
  utmCampaign: string;
  /** "?" and the known pairs, to be put behind a link; empty when none is known. */
  utmQuery: string;
  connectBusiness: string;
}

const UTM_SOURCE = 'utm_source';
const UTM_CAMPAIGN = 'utm_campaign';

/** A key that stands twice in the address says nothing. */
function single(query: URLSearchParams, key: string): string {
  const values = query.getAll(key);
  return values.length === 1 ? (values[0] ?? '') : '';
}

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

/** For later visits. To whoever is signed in, that of a visit which binds accounts would hide other ways to sign in then. */
export function keepUtmParams(query: URLSearchParams): void {
  const { user } = userStore.getState();
  for (const key of [UTM_SOURCE, UTM_CAMPAIGN]) {
    const value = single(query, key);
    if (value && !(user && value.startsWith(SYNC_UTM_PREFIX))) localStore.setItem(key, value);
  }
}

export function useUtmParams(): UtmParams {
  const [query] = useSearchParams();

  useEffect(() => keepUtmParams(query), [query]);

  return useMemo(() => readUtmParams(query, localStore), [query]);
}

/** Puts the campaign behind a link that may already have a query of its own. */
export const withUtmQuery = (link: string, utmQuery: string): string =>
  link.includes('?') ? link + utmQuery.replace('?', '&') : link + utmQuery;
