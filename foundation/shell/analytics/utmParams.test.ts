/*
 * Checks how the campaign in an address is combined with the stored one, and how the resulting
 * query is joined to a link. A plain object stands in for the storage, and its absent keys read as
 * null.
 */
import { expect, test } from 'vitest';
import { readUtmParams, withUtmQuery } from './utmParams';

const visit = (query: string, stored: Partial<Record<string, string>>) =>
  readUtmParams(new URLSearchParams(query), { getItem: (key) => stored[key] ?? null });

// In the third case, the source comes from the address and the campaign from the storage. In the
// last, a repeated source counts as none.
test.each([
  { query: 'utm_source=ads&connectBusiness=a b', stored: {}, utmQuery: '?utm_source=ads&connectBusiness=a+b' },
  { query: '', stored: { utm_source: 'ads' }, utmQuery: '?utm_source=ads' },
  {
    query: 'utm_source=new',
    stored: { utm_source: 'old', utm_campaign: 'may' },
    utmQuery: '?utm_source=new&utm_campaign=may',
  },
  { query: 'utm_source=a&utm_source=b', stored: {}, utmQuery: '' },
])('the address "$query" with the stored values $stored gives "$utmQuery"', ({ query, stored, utmQuery }) => {
  expect(visit(query, stored).utmQuery).toBe(utmQuery);
});

test('the campaign is added to the query that a link already has', () => {
  expect(withUtmQuery('/auth/sign-up', '?utm_source=ads')).toBe('/auth/sign-up?utm_source=ads');
  expect(withUtmQuery('/auth/sign-up?email=a', '?utm_source=ads')).toBe('/auth/sign-up?email=a&utm_source=ads');
});
