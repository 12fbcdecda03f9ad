// Sends the first requests of a page from a script in the page's `<head>`, while the other scripts are still loading.
// The code that later needs a response takes it from here. Each response can be taken only once.
import { appConfig } from '~/foundation/config/appConfig';
import { LANG_COOKIE } from '~/foundation/config/cookieStore';
import { CHAT_ID_PARAM } from '~/foundation/config/queryKeys';

declare const __LOCALES_VERSION__: string;

declare global {
  interface Window {
    askedEarly?: { token: string; answers: Record<string, Promise<Response>> };
  }
}

/**
 * Limits the age of early responses, because they become stale. A user can stay on a sign-in page for hours before
 * opening the chats.
 */
const FRESH_FOR_MS = 60_000;

const TOKEN_COOKIE = /(?:^|; )token=([^;]*)/;

/** Returns the address of the file that contains all interface texts of a language. */
export const textsAddress = (language: string): string =>
  `/locales/${__LOCALES_VERSION__}/${encodeURIComponent(language)}.json`;

/**
 * The script in the page's `<head>` that sends a page's first requests. In the phone app it requests only the interface
 * texts, because only the application's own code knows the session there.
 */
export const earlyRequestsScript = `(function () {
  var token = (document.cookie.match(${TOKEN_COOKIE}) || [])[1] || '';
  var chosen = (document.cookie.match(/(?:^|; )${LANG_COOKIE}=([^;]*)/) || [])[1];
  var language = chosen || (navigator.language || '').split('-')[0] || '${appConfig.DEFAULT_LANGUAGE}';
  var answers = {};
  window.askedEarly = { token: token, answers: answers };
  function ask(address, headers) {
    // When the user goes back to a page, the browser would otherwise answer from its cache.
    var cache = headers ? 'no-cache' : 'default';
    var answer = fetch(address, { headers: headers, credentials: 'same-origin', cache: cache });
    answer.catch(function () {});
    answers[new URL(address, location.href).href] = answer;
  }
  ask('${textsAddress('LANGUAGE')}'.replace('LANGUAGE', encodeURIComponent(language)));
  if (!token || window.Capacitor) return;
  // In a browser tab that is restored after a restart or a long sleep, only this header prevents an answer from the cache.
  var headers = {
    'Content-Type': 'application/json',
    'Accept-Language': chosen || localStorage.getItem('lang') || language,
    'Cache-Control': 'no-cache'
  };
  var isChat = /^\\/(chat\\/?)?$/.test(location.pathname);
  if (isChat || /^\\/(images|profile)\\/?$/.test(location.pathname)) ask('${appConfig.API_BASE_URL}/user', headers);
  if (!isChat) return;
  var named = new URLSearchParams(location.search).get('${CHAT_ID_PARAM}');
  var chatId = Number(named) || 0;
  ask('${appConfig.API_BASE_URL}/message/contexts/' + (named === null || chatId < 0 ? undefined : chatId), headers);
  ask('${appConfig.API_BASE_URL}/folder', headers);
})();`;

/**
 * Returns the response to an early request, but only once, only within `FRESH_FOR_MS`, and only if the same user is
 * still signed in.
 */
export function takeEarlyResponse(address: string): Promise<Response> | undefined {
  if (typeof window === 'undefined' || !window.askedEarly) return undefined;
  const { token, answers } = window.askedEarly;
  const { href } = new URL(address, window.location.href);
  const answer = answers[href];
  delete answers[href];
  if (performance.now() > FRESH_FOR_MS) return undefined;
  return token === (TOKEN_COOKIE.exec(document.cookie)?.[1] ?? '') ? answer : undefined;
}
