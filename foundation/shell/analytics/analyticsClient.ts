// Connects the application with the product analytics. Nothing is loaded or sent unless the build sets a project key.
import type { PostHog, PostHogConfig } from 'posthog-js';
import { appConfig } from '~/foundation/config/appConfig';
import { stripAddressSecretsDeep } from '../address/stripAddressSecrets';

/** The details of an event or a user, for the product analytics. */
export type AnalyticsProperties = Record<string, unknown>;

/** The functions that we use of the product analytics. */
export interface AnalyticsClient {
  /** Tells the analytics who the user is. `propertiesOnce` only sets properties that this person doesn't have yet. */
  identify(distinctId: string, properties?: AnalyticsProperties, propertiesOnce?: AnalyticsProperties): void;
  capture(event: string, properties?: AnalyticsProperties): void;
  captureException(error: unknown, properties?: AnalyticsProperties): void;
  reset(): void;
}

let client: AnalyticsClient | null = null;

/** Returns the running client, or null if there is none. Callers write `analyticsClient()?.capture(…)`. */
export const analyticsClient = (): AnalyticsClient | null => client;

/** Replaces the client in tests, which record what would be sent. */
export function setAnalyticsClient(replacement: AnalyticsClient | null): void {
  client = replacement;
}

/** Starts the client if the build sets a project key. Returns whether a client is running. */
export function openAnalyticsClient(): boolean {
  if (!client && appConfig.ANALYTICS_KEY) client = loadClient(appConfig.ANALYTICS_KEY, appConfig.ANALYTICS_HOST);
  return client !== null;
}

const SETTINGS: Partial<PostHogConfig> = {
  defaults: '2025-05-24',
  person_profiles: 'always',
  autocapture: false,
  rageclick: false,
  capture_pageleave: false,
  capture_performance: false,
  // The project's remote settings could otherwise switch on recordings of screens and addresses. `before_send` doesn't
  // remove all secrets from these.
  advanced_disable_flags: true,
  disable_session_recording: true,
  // Otherwise any link to our site could load the vendor's toolbar, which would run with the rights of our page.
  disable_external_dependency_loading: true,
  before_send: stripAddressSecretsDeep,
  // Page titles aren't sent, because the title of a shared chat's page is the beginning of an answer.
  property_denylist: ['title'],
};

const ORIGIN = '$initial_person_info';

/**
 * Stores the URL of the first page that a person opened, and of the page that led there, without secrets such as
 * tokens. The library keeps both URLs in a cookie that goes with every request. Without this function, the library
 * would store them in full.
 */
function keepSafeOrigin(posthog: PostHog): void {
  const origin = posthog.get_property(ORIGIN) ?? { r: document.referrer || '$direct', u: window.location.href };
  posthog.register({ [ORIGIN]: stripAddressSecretsDeep(origin) });
}

/** Loads the library. Calls that are made before it has loaded run afterwards, in the same order. */
function loadClient(key: string, host: string): AnalyticsClient {
  const library = import('posthog-js').then(({ posthog }) => {
    posthog.init(key, { ...SETTINGS, ...(host && { api_host: host }) });
    keepSafeOrigin(posthog);
    return posthog;
  });
  const whenLoaded = (call: (posthog: Awaited<typeof library>) => void) => {
    // Nothing else depends on analytics, so a blocked or failed library is ignored.
    library.then(call).catch(() => {});
  };
  return {
    identify: (...details) => whenLoaded((posthog) => posthog.identify(...details)),
    capture: (event, properties) => whenLoaded((posthog) => posthog.capture(event, properties)),
    captureException: (error, properties) => whenLoaded((posthog) => posthog.captureException(error, properties)),
    reset: () =>
      whenLoaded((posthog) => {
        posthog.reset();
        keepSafeOrigin(posthog);
      }),
  };
}
