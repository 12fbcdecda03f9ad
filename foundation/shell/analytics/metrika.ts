// The Yandex Metrika counter. Without a counter id in the settings, nothing is loaded or sent.
import { appConfig } from '~/foundation/config/appConfig';
import { stripAddressSecrets } from '../address/stripAddressSecrets';

type CounterQueue = { (...command: unknown[]): void; a?: unknown[][]; l?: number };

declare global {
  interface Window {
    ym?: CounterQueue;
  }
}

const COUNTER_SCRIPT = 'https://mc.yandex.ru/metrika/tag.js';

const command = (name: string, ...details: unknown[]) =>
  window.ym?.(Number(appConfig.METRIKA_COUNTER_ID), name, ...details);

/** Loads the script of Yandex Metrika, if the build sets a counter. */
export function startMetrika(): void {
  if (!appConfig.METRIKA_COUNTER_ID || window.ym) return;
  // The commands wait in this queue until the counter's script has loaded.
  const queue: CounterQueue = (...waiting) => {
    queue.a?.push(waiting);
  };
  queue.a = [];
  queue.l = Date.now();
  window.ym = queue;

  const script = document.createElement('script');
  script.async = true;
  script.src = COUNTER_SCRIPT;
  document.head.append(script);

  // Click maps and link tracking are off, because they would send whole URLs, which can contain secrets such as tokens.
  command('init', {
    defer: true,
    clickmap: false,
    trackLinks: false,
    // Goals would otherwise send the page's title, too, which can contain text of a shared chat.
    sendTitle: false,
    url: stripAddressSecrets(),
    referrer: stripAddressSecrets(document.referrer),
  });
}

/**
 * The address of the last reported page, which is the referrer of the next one. The first page is reported with the
 * browser's referrer, which can be another site.
 */
let lastPage: string | undefined;

/** Reports to Yandex Metrika that a page was opened. */
export function ymHit(url: string): void {
  if (!window.ym) return;
  const address = stripAddressSecrets(url);
  command('hit', address, { title: address, referer: lastPage ?? stripAddressSecrets(document.referrer) });
  lastPage = window.location.origin + address;
}

/** Reports to Yandex Metrika that the user has reached a goal, such as a sign-up. */
export function ymReachGoal(goal: string): void {
  command('reachGoal', goal);
}
