// The Yandex Metrika counter. Without a counter id in the settings nothing is loaded and nothing happens.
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

export function startMetrika(): void {
  if (!appConfig.METRIKA_COUNTER_ID || window.ym) return;
  // The counter's script takes over the commands that wait here when it arrives.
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

  // Click maps and link tracking would send addresses that we can't clean.
  command('init', {
    defer: true,
    clickmap: false,
    trackLinks: false,
    // Goals would send it too, and it can hold what a shared chat says.
    sendTitle: false,
    url: stripAddressSecrets(),
    referrer: stripAddressSecrets(document.referrer),
  });
}

/** Where the user was before the next hit: only the first page has been led to by another site. */
let lastPage: string | undefined;

export function ymHit(url: string): void {
  if (!window.ym) return;
  const address = stripAddressSecrets(url);
  command('hit', address, { title: address, referer: lastPage ?? stripAddressSecrets(document.referrer) });
  lastPage = window.location.origin + address;
}

export function ymReachGoal(goal: string): void {
  command('reachGoal', goal);
}
