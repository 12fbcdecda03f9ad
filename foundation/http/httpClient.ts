// Sends all calls to the service's API: adds the address, headers and session to a request, and decodes the response.
import { appConfig } from '~/foundation/config/appConfig';
import { getCookie, LANG_COOKIE } from '~/foundation/config/cookieStore';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { localStore } from '~/foundation/native/storage';
import { takeEarlyResponse } from './earlyRequests';
import { HttpError, toHttpError } from './httpError';
import { registerDeletion } from './openDeletions';
import { confirmPageOwner, hasNewSession } from './pageOwner';
import { readServiceClock } from './serviceClock';
import { mustSendSynchronously, upload } from './upload';

/** Options that a client reads again for each request, such as the language. */
export interface DynamicOptions {
  apiUrl?: string;
  lang?: string;
  headers?: Record<string, string>;
}

/** The options of a client, for all its requests. */
export interface ApiClientOptions {
  credentials?: RequestCredentials;
  getDynamicOptions?: () => Promise<DynamicOptions>;
}

/** Reads a response that arrives in pieces. Nothing of the response has been read yet. */
export type ByteReader = ReadableStreamDefaultReader<Uint8Array<ArrayBuffer>>;

/** The options of a single request. */
export interface RequestOptions extends RequestInit {
  /** Called when the browser has sent the whole request, or a moment before. The response may arrive minutes later. */
  onSent?: () => void;
}

interface ApiClient {
  getData<Answer>(path: string, init?: RequestInit): Promise<Answer>;
  /** Sends forms as they are, anything else as JSON. Returns audio as a `Blob`, an event stream as a `ByteReader`. */
  postData<Answer>(path: string, body?: unknown, init?: RequestOptions): Promise<Answer>;
  /** Sends a DELETE request, which reaches the service even if the user leaves the page meanwhile. */
  deleteData(path: string, body?: unknown, init?: RequestInit): Promise<true>;
}

/** Returns the functions that send requests to the API at `baseUrl`. */
export function createApiClient(
  baseUrl: string,
  { credentials = 'include', getDynamicOptions = async () => ({}) }: ApiClientOptions = {},
): ApiClient {
  async function send(
    path: string,
    { onSent, ...init }: RequestOptions,
    callerHeaders?: HeadersInit,
    isJson = true,
  ): Promise<Response> {
    try {
      const { apiUrl = baseUrl, lang = '', headers } = await getDynamicOptions();
      const jsonHeaders = isJson ? { 'Content-Type': 'application/json', 'Accept-Language': lang } : undefined;
      const request = { ...init, headers: mergeHeaders(jsonHeaders, headers, callerHeaders) };
      const ask = () =>
        onSent || mustSendSynchronously(request)
          ? upload(apiUrl + path, request, onSent)
          : fetch(apiUrl + path, request);
      const early = init.method === 'GET' ? takeEarlyResponse(apiUrl + path) : undefined;
      // The early request was sent while the page was still loading. If it got no response, it is sent again.
      return await (early?.catch(ask) ?? ask());
    } catch (failure) {
      throw toHttpError(failure);
    }
  }

  return {
    async getData<Answer>(path: string, { headers, ...init }: RequestInit = {}) {
      const response = await send(path, { method: 'GET', credentials, ...init }, headers);
      const answer = await readJsonOrText(response);
      if (!response.ok) throw new HttpError(response.status, answer);
      return answer as Answer;
    },

    async postData<Answer>(path: string, body?: unknown, { headers, ...init }: RequestOptions = {}) {
      const isJson = Boolean(body) && !(body instanceof FormData);
      const sentBody = isJson ? JSON.stringify(body) : ((body || undefined) as FormData | undefined);
      const response = await send(path, { ...init, method: 'POST', body: sentBody, credentials }, headers, isJson);
      if (!response.ok) throw new HttpError(response.status, await readJsonOrText(response));
      readServiceClock(response);
      return (await readAnswer(response)) as Answer;
    },

    async deleteData(path, body, { headers, ...init } = {}) {
      const sentBody = body === undefined ? undefined : JSON.stringify(body);
      const request = { keepalive: true, ...init, method: 'DELETE', body: sentBody, credentials };
      const response = await registerDeletion(send(path, request, headers));
      if (!response.ok) throw new HttpError(response.status, await readJsonOrText(response));
      if (contentTypeOf(response).includes('html')) await readJsonOrText(response);
      return true;
    },
  };
}

/** Merges headers. Later ones replace earlier ones of the same name. */
function mergeHeaders(...layers: (HeadersInit | undefined)[]): Headers {
  const merged = new Headers();
  for (const layer of layers) {
    new Headers(layer).forEach((value, name) => {
      merged.set(name, value);
    });
  }
  return merged;
}

const contentTypeOf = (response: Response): string => response.headers.get('content-type') ?? '';

/** Matches the beginning of a web page. The service's API never sends one. */
const PAGE_START = /^\s*<(?:!doctype|html)\b/i;

/**
 * Reads JSON or plain text, also from error responses. Throws if the body breaks off or isn't valid JSON, and if a
 * successful response is a web page.
 */
async function readJsonOrText(response: Response): Promise<unknown> {
  const isJson = contentTypeOf(response).includes('application/json');
  const answer: unknown = await (isJson ? response.json() : response.text()).catch((failure) => {
    throw new HttpError(response.status, failure, false);
  });
  // A company's proxy or a maintenance page has responded instead of the service. So the request may not have reached
  // the service, which is what the status 502 means.
  if (response.ok && !isJson && PAGE_START.test(String(answer))) throw new HttpError(502, answer);
  return answer;
}

async function readAnswer(response: Response): Promise<unknown> {
  const contentType = contentTypeOf(response);
  if (contentType.includes('application/json')) return readJsonOrText(response);
  if (contentType.includes('audio')) return readBlob(response);
  if (contentType.includes('text/event-stream')) return response.body?.getReader();
  return readJsonOrText(response);
}

async function readBlob(response: Response): Promise<Blob> {
  try {
    return await response.blob();
  } catch (failure) {
    throw new HttpError(response.status, failure, false);
  }
}

/** Returns the language and headers for a request. Called for every request, so that a new language applies at once. */
async function pageOptions(): Promise<DynamicOptions> {
  return {
    lang: getCookie(LANG_COOKIE) || localStore.getItem('lang') || appConfig.DEFAULT_LANGUAGE,
    headers: isNativePlatform() ? { 'X-Client-Source': 'mobile' } : {},
  };
}

/**
 * Makes the browser send the cookie "token", which is the user's session. The phone app's pages have another origin
 * than the service, so only 'include' sends the cookie there.
 */
const credentials = isNativePlatform() ? 'include' : 'same-origin';

/**
 * Sends requests for the user who is signed in now. Unlike `httpClient`, it doesn't check whether this page shows the
 * same user.
 */
export const httpClientWithoutOwnerCheck = createApiClient(appConfig.API_BASE_URL, {
  credentials,
  getDynamicOptions: pageOptions,
});

/**
 * Sends requests for the user whom this page shows. If there is a new session, for example because somebody has signed
 * in in another browser tab, the client first asks the service who is signed in. If it is another user, the page
 * reloads and the request is never sent.
 */
export const httpClient = createApiClient(appConfig.API_BASE_URL, {
  credentials,
  getDynamicOptions: () =>
    hasNewSession()
      ? confirmPageOwner(() => httpClientWithoutOwnerCheck.getData('/user')).then(pageOptions)
      : pageOptions(),
});
