// The door to the product analytics. Nothing is loaded or sent unless the build names a project.
import type { PostHog, PostHogConfig } from 'posthog-js';
import { appConfig } from '~/foundation/config/appConfig';
import { stripAddressSecretsDeep } from '../address/stripAddressSecrets';

export type AnalyticsProperties = Record<string, unknown>;

export interface AnalyticsClient {
  /** Names the person; the second set of properties holds only where the person has none yet. */
  identify(distinctId: string, properties?: AnalyticsProperties, propertiesOnce?: AnalyticsProperties): void;
  capture(event: string, properties?: AnalyticsProperties): void;
  captureException(error: unknown, properties?: AnalyticsProperties): void;
  reset(): void;
}

let client: AnalyticsClient | null = null;

/** The running client, or null while there is none: callers write `analyticsClient()?.capture(…)`. */
export const analyticsClient = (): AnalyticsClient | null => client;

/** Lets a test record what would be sent. */
export function setAnalyticsClient(replacement: AnalyticsClient | null): void {
  client = replacement;
}

/** Starts the client when the build names a project, and says whether one runs. */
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
  // What the project's remote settings could switch on would record screens and addresses past `before_send`.
  advanced_disable_flags: true,
  disable_session_recording: true,
  // Any link to us could ask for the maker's toolbar, which would run as ours.
  disable_external_dependency_loading: true,
  before_send: stripAddressSecretsDeep,
  // That of a shared chat is its beginning.
  property_denylist: ['title'],
};

const ORIGIN = '$initial_person_info';

/**
 * The library keeps where a person came from, and where to, in a cookie that goes with every request. Without this it
 * writes down both addresses whole with the first event.
 */
function keepSafeOrigin(posthog: PostHog): void {
  const origin = posthog.get_property(ORIGIN) ?? { r: document.referrer || '$direct', u: window.location.href };
  posthog.register({ [ORIGIN]: stripAddressSecretsDeep(origin) });
}

/** Calls made before the library has arrived wait for it, in their order. */
function loadClient(key: string, host: string): AnalyticsClient {
  const library = import('posthog-js').then(({ posthog }) => {
    posthog.init(key, { ...SETTINGS, ...(host && { api_host: host }) });
    keepSafeOrigin(posthog);
    return posthog;
  });
  const whenLoaded = (call: (posthog: Awaited<typeof library>) => void) => {
    // Blocked or failed analytics is nobody's problem but its own.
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
