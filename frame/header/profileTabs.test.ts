/*
 * Checks that a requested tab is selected if the user has it, and that 'subscribe' is selected
 * otherwise.
 */
import { expect, test } from 'vitest';
import type { UserRecord } from '~/foundation/api/types';
import { findProfileTab, profileTabsOf } from './profileTabs';

/**
 * The cast allows a record with just the two fields that the tab conditions read.
 */
const user = (subscription?: object, isManagedByBusiness = false) =>
  ({ subscription, isManagedByBusiness }) as UserRecord;
const premium = user({ type: 'premium' });
const business = user({ type: 'business' });

// The 'history' case has no business user, so it relies on IS_INTERNATIONAL being off.
test.each([
  ['0', premium, 'subscribe'],
  ['personal_data', premium, 'subscribe'],
  ['no such tab', premium, 'subscribe'],
  ['history', user(), 'history'],
  ['business', premium, 'subscribe'],
  ['business', business, 'business'],
  ['business', user(undefined, true), 'business'],
])('the tab %j in the address opens only if the user has it', (asked, owner, tab) => {
  expect(findProfileTab(profileTabsOf(owner), asked)).toBe(tab);
});
