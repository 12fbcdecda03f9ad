// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { deleteCookie, setCookie } from '~/foundation/config/cookieStore';
import { type ByteReader, createApiClient, httpClient } from './httpClient';
import { errorMessageOf, errorTypeOf, HttpError, isRefusal, isTransient } from './httpError';

/**
 * Checks the API client and its error helpers from outside, with `fetch` replaced by a fake, so no
 * request leaves the test. A test first sets the response with `answer`, then calls the client,
 * and then either looks at the returned value or reads with `sent` what reached the fake. `client`
 * has fixed options, while `httpClient` takes its language from the cookie and the storage, which
 * are therefore cleared after each test.
 */
const fetchFake = vi.fn<typeof fetch>();
beforeEach(() => {
  fetchFake.mockReset();
  vi.stubGlobal('fetch', fetchFake);
});
afterEach(() => {
  deleteCookie('lang');
  localStorage.clear();
});

/**
 * The fake returns the same `Response` for each later call, and a body can be read only once. So
 * call this again before each request whose body is read.
 */
const answer = (status: number, type: string, body: BodyInit | null = '') =>
  fetchFake.mockResolvedValue(new Response(body, { status, headers: { 'content-type': type } }));

/**
 * `Headers` turns the names into lower case, so expected headers must be written that way.
 */
const sent = () => {
  const [url, init] = fetchFake.mock.lastCall ?? [];
  return { url, ...init, headers: Object.fromEntries(new Headers(init?.headers)) };
};

const client = createApiClient('https://service.example/api', {
  credentials: 'same-origin',
  getDynamicOptions: async () => ({ lang: 'de', headers: { 'X-Client-Source': 'mobile' } }),
});

describe('requests', () => {
  const mobile = { 'x-client-source': 'mobile' };
  const json = { 'content-type': 'application/json', 'accept-language': 'de', ...mobile };
  const form = new FormData();

  // The first word of a name is the expected method, and the last column lists all expected
  // headers. A form gets no content type from the client, because the browser must add the
  // boundary between the parts itself.
  test.each([
    ['GET', () => client.getData('/a?b=1'), undefined, json],
    [
      'GET in a language of its own',
      () => client.getData('/a?b=1', { headers: { 'accept-language': 'en' } }),
      undefined,
      { ...json, 'accept-language': 'en' },
    ],
    ['POST of JSON', () => client.postData('/a?b=1', { limit: null, left: undefined }), '{"limit":null}', json],
    ['POST of a form', () => client.postData('/a?b=1', form), form, mobile],
    ['POST of nothing', () => client.postData('/a?b=1'), undefined, mobile],
    ['DELETE', () => client.deleteData('/a?b=1', { userId: 1 }), '{"userId":1}', json],
  ])('%s', async (name, call, body, headers) => {
    answer(200, 'text/plain');
    await call();
    const request = sent();
    expect(request).toMatchObject({ url: 'https://service.example/api/a?b=1', credentials: 'same-origin', headers });
    expect(request.method).toBe(name.split(' ')[0]);
    // `toMatchObject` ignores additional headers, so the count is compared too. It would reveal a
    // JSON content type on a form, for example.
    expect(Object.keys(request.headers)).toHaveLength(Object.keys(headers).length);
    expect(request.body).toBe(body);
  });

  test('the abort signal is passed to fetch', async () => {
    answer(200, 'text/plain');
    const { signal } = new AbortController();
    await client.postData('/a', {}, { signal });
    expect(sent().signal).toBe(signal);
  });

  test('an older Firefox sends a deletion synchronously while the user leaves the page', async () => {
    // `unstubAllGlobals` below also removes the fake `fetch`, which `beforeEach` puts back for the
    // next test.
    vi.stubGlobal('Request', class {});
    const open = vi.spyOn(XMLHttpRequest.prototype, 'open');
    const send = vi.spyOn(XMLHttpRequest.prototype, 'send').mockReturnValue();
    window.dispatchEvent(new Event('pagehide'));
    void client.deleteData('/chat', { chatId: 1 });
    // The client awaits its dynamic options before it sends, so `send` hasn't been called yet when
    // `deleteData` returns.
    await vi.waitFor(() => expect(send).toHaveBeenCalledWith('{"chatId":1}'));
    // The last argument, false, is what makes an `XMLHttpRequest` synchronous.
    expect(open).toHaveBeenCalledWith('DELETE', 'https://service.example/api/chat', false);
    expect(fetchFake).not.toHaveBeenCalled();
    window.dispatchEvent(new Event('pageshow'));
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
  });

  test('the language comes from the cookie, otherwise from the storage, otherwise it is the default', async () => {
    const languageSent = async () => {
      fetchFake.mockResolvedValue(new Response('ok'));
      await httpClient.getData('/user');
      return sent().headers['accept-language'];
    };
    // The steps go from the weakest source to the strongest and build on each other: the storage
    // still contains "en" when the cookie "kk" wins.
    expect(await languageSent()).toBe('ru');
    localStorage.setItem('lang', 'en');
    expect(await languageSent()).toBe('en');
    setCookie('lang', 'kk');
    expect(await languageSent()).toBe('kk');
  });
});

describe('responses', () => {
  test('JSON and text', async () => {
    answer(200, 'application/json; charset=utf-8', '{"id":7}');
    expect(await client.getData('/')).toEqual({ id: 7 });
    answer(200, 'text/html', 'https://pay.example');
    expect(await client.postData('/')).toBe('https://pay.example');
  });

  test('audio as a blob', async () => {
    answer(200, 'audio/mpeg', 'sound');
    const audio = await client.postData<Blob>('/speech');
    expect(audio.size).toBe(5);
  });

  test('an event stream as an unread reader', async () => {
    answer(200, 'text/event-stream', 'data');
    const reader = await client.postData<ByteReader>('/message/stream');
    expect(new TextDecoder().decode((await reader.read()).value)).toBe('data');
  });

  test('true for a deletion, whatever the response contains', async () => {
    // A `Response` with status 204 must have the body null; even an empty string makes the
    // constructor throw. Parsing this body as JSON would fail, so the test also shows that
    // `deleteData` doesn't read it.
    answer(204, 'application/json', null);
    expect(await client.deleteData('/avatar')).toBe(true);
  });
});

describe('failures', () => {
  const refusal = { message: 'Too many attempts', type: 'TooManyAttemptsError' };

  // In the last row the status stays 200, although the call fails: `response.json()` rejects on
  // the empty body, and that error becomes the payload.
  test.each([
    ['a refused GET', () => client.getData('/'), 401, 'application/json', JSON.stringify(refusal), refusal],
    ['a refused DELETE', () => client.deleteData('/'), 404, 'application/json', JSON.stringify(refusal), refusal],
    ['a refused stream', () => client.postData('/'), 403, 'text/event-stream', 'No requests left', 'No requests left'],
    ['an empty body that claims to be JSON', () => client.getData('/'), 200, 'application/json', '', expect.any(Error)],
  ])('%s', async (_name, call, statusCode, type, body, payload) => {
    answer(statusCode, type, body);
    // Turns the rejection into a value. If the call succeeded, its answer would end up here and
    // fail the `HttpError` check.
    const failure = await call().catch((error) => error);
    expect(failure).toBeInstanceOf(HttpError);
    expect(failure).toMatchObject({ statusCode, payload });
  });

  test.each([
    ['<!DOCTYPE html><p>Back soon', false],
    ['\n<html lang="en"><p>Sign in to this network', false],
    ['<3', true],
  ])('a successful response counts as lost only if it is a web page: %j', async (body, isSuccess) => {
    // Each method has its own path to the check for web pages. `deleteData` reads a successful
    // response only if its type is HTML. A web page becomes status 502, which is transient and no
    // refusal, whereas "<3" passes as text.
    for (const call of [client.getData, client.postData, client.deleteData]) {
      answer(200, 'text/html; charset=utf-8', body);
      const result = await call('/').catch((failure) => failure);
      expect(result instanceof HttpError && !isRefusal(result) && isTransient(result)).toBe(!isSuccess);
    }
  });

  test('a lost connection', async () => {
    fetchFake.mockRejectedValue(new TypeError('Failed to fetch'));
    const failure = await client.getData('/').catch((error) => error);
    expect(failure).toMatchObject({ statusCode: 500, payload: { message: 'Failed to fetch', type: 'TypeError' } });
  });

  test('an error has a message only if the service has sent one', () => {
    expect([errorMessageOf(new HttpError(429, refusal)), errorTypeOf(new HttpError(429, refusal))]).toEqual([
      'Too many attempts',
      'TooManyAttemptsError',
    ]);
    // None of these payloads has a usable message: a string, null, an empty message and a number.
    for (const payload of ['<html>', null, { message: '' }, { message: 5 }]) {
      expect(errorMessageOf(new HttpError(500, payload))).toBeUndefined();
    }
  });
});

// A status such as 403 is a refusal even without a message, while a 500 needs one. For 502 and 504
// a message changes nothing.
test.each([
  ['the service refuses the request', 403, { message: 'No requests left' }, true],
  ['the service fails with a message', 500, { message: 'Try later' }, true],
  ['the service fails without a message', 500, '<html>', false],
  ['a gateway responds instead of the service', 502, { message: 'The service does not answer.' }, false],
  ['a gateway gets no response from the service', 504, { message: 'Timeout' }, false],
])('%s (status %i)', (_name, statusCode, payload, isRefused) => {
  expect(isRefusal(new HttpError(statusCode, payload))).toBe(isRefused);
});
