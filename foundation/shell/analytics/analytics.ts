// Reports the user's actions to the product analytics and to Google's analytics. The user never sees a failure of these
// reports.
import { useCallback, useEffect } from 'react';
import type { UserRecord } from '~/foundation/api/types';
import { deleteCookie } from '~/foundation/config/cookieStore';
import { storageKeys } from '~/foundation/config/storageKeys';
import { addDaysIso } from '~/foundation/format/days';
import { randomUuid } from '~/foundation/format/randomUuid';
import { stripAddressSecrets } from '../address/stripAddressSecrets';
import type { SelectedSubscription } from '../selectedSubscription';
import { type AnalyticsProperties, analyticsClient, openAnalyticsClient } from './analyticsClient';
import type { UtmParams } from './utmParams';

export { ymHit, ymReachGoal } from './metrika';

declare global {
  interface Window {
    gtag?: (command: 'event', action: string, fields: Record<string, unknown>) => void;
  }
}

/**
 * Starts the product analytics and the reports of uncaught errors. Returns a function that stops the reports of errors.
 */
export function startAnalytics(): () => void {
  if (!openAnalyticsClient()) return () => {};

  const onError = ({ error, message, filename, lineno }: ErrorEvent) =>
    reportException(error ?? new Error(message), {
      message,
      filename: stripAddressSecrets(filename),
      lineno,
      stack: error?.stack,
    });
  const onRejection = ({ reason }: PromiseRejectionEvent) =>
    reportException(reason instanceof Error ? reason : new Error(String(reason)), { type: 'unhandledRejection' });

  window.addEventListener('error', onError);
  window.addEventListener('unhandledrejection', onRejection);
  return () => {
    window.removeEventListener('error', onError);
    window.removeEventListener('unhandledrejection', onRejection);
  };
}

/** Reports an error to the product analytics. */
export function reportException(error: unknown, properties?: AnalyticsProperties): void {
  analyticsClient()?.captureException(error, properties);
}

/** Reports an event to Google's analytics, if its script has loaded. */
export function trackGtagEvent(action: string, category: string, label: string, value: number): void {
  window.gtag?.('event', action, { event_category: category, event_label: label, value });
}

/** Tells the product analytics who the user is. */
export function identifyAnalyticsUser(userId: number): void {
  identifyAnalytics(userId, { user_id_parity: userId % 2 === 0 ? 'even' : 'odd' });
}

function identifyAnalytics(
  distinctId: number | string,
  propertiesToSet?: AnalyticsProperties,
  propertiesToSetOnce?: AnalyticsProperties,
): void {
  analyticsClient()?.identify(String(distinctId), propertiesToSet, propertiesToSetOnce);
}

function resetAnalytics(): void {
  deleteCookie(storageKeys.ANONYMOUS_ID);
  analyticsClient()?.reset();
}

interface AnalyticsSubscribeData {
  selectedSubscription?: SelectedSubscription;
}

interface AnalyticsSource {
  user?: UserRecord | null;
  utmQuery?: UtmParams;
}

/**
 * Returns the functions that report to the product analytics. If a user is given, also tells the product analytics who
 * the user is and which plan they have.
 */
export function useAnalytics({ user, utmQuery }: AnalyticsSource = {}) {
  const userId = user?.id;
  const person = user ? JSON.stringify(personProperties(user)) : '';
  useEffect(() => {
    if (userId !== undefined) identifyAnalytics(userId, JSON.parse(person));
  }, [userId, person]);

  const utmSource = utmQuery?.utmSource ?? null;
  const utmCampaign = utmQuery?.utmCampaign ?? null;
  const trackAnalytics = useCallback(
    (
      eventUserId: number | string | null | undefined,
      event: string,
      props?: AnalyticsProperties,
      subscribeData?: AnalyticsSubscribeData,
    ) => {
      const { tariff, period } = subscribeData?.selectedSubscription ?? {};
      analyticsClient()?.capture(event, {
        insert_id: randomUuid(),
        event_ts: new Date().toISOString(),
        user_id: eventUserId ?? null,
        utm_source: utmSource,
        utm_campaign: utmCampaign,
        platform: 'web',
        environment: 'production',
        from_price: Boolean(tariff || period),
        ...props,
      });
    },
    [utmSource, utmCampaign],
  );

  return { trackAnalytics, identifyAnalytics, resetAnalytics };
}

function personProperties({ id, subscription, telegramId, vkId }: UserRecord): AnalyticsProperties {
  return {
    user_id: id,
    subscription_plan: subscription?.type ?? 'free',
    subscription_period: subscription?.subscriptionPeriodType ?? null,
    subscription_start_date: isoDate(subscription?.createdAt),
    subscription_end_date: addDaysIso(subscription?.createdAt, subscription?.daysActive),
    use_tg: Boolean(telegramId),
    use_vk: Boolean(vkId),
    use_web: true,
  };
}

function isoDate(date: string | undefined): string | null {
  const moment = new Date(date ?? Number.NaN);
  return Number.isNaN(moment.getTime()) ? null : moment.toISOString();
}
