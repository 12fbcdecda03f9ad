/**
 * The error with which a call to the service fails. Stored as `failure` in local storage (`unfinished_film_…`), so the
 * fields must keep their names.
 */
export class HttpError extends Error {
  override readonly name = 'HttpError';

  constructor(
    /** The response's status, or 500 if there was no response. */
    readonly statusCode: number,
    /** The response's decoded body, usually `{ message, type }`. */
    readonly payload: unknown,
    /**
     * False if no complete response arrived. Then the client can't know whether the service has done what was
     * requested.
     */
    readonly isAnswered = true,
  ) {
    super('HttpError');
  }
}

/**
 * Turns any failure into an `HttpError`. A failure without a response can be a lost connection, an aborted request or a
 * fault in our own code.
 */
export function toHttpError(failure: unknown): HttpError {
  if (failure instanceof HttpError) return failure;
  const type = readTextProperty(failure, 'name');
  return new HttpError(500, { message: readTextProperty(failure, 'message') ?? 'Unknown Error', type }, false);
}

/**
 * A gateway between us and the service sends these if the service hasn't responded to the gateway. Even a readable
 * message in such a response isn't the service's.
 */
const GATEWAY_STATUS_CODES = new Set([502, 504]);

/**
 * Tells whether the service has rejected the request. After any other failure, the service may still have carried out
 * the request: the response was lost, or a gateway responded instead. Check the result before you send the request
 * again.
 */
export const isRefusal = (failure: HttpError): boolean =>
  failure.isAnswered &&
  !GATEWAY_STATUS_CODES.has(failure.statusCode) &&
  (isClientFault(failure) || errorMessageOf(failure) !== undefined);

/**
 * Tells whether a request for the current user failed because nobody is signed in: the session has ended, or the
 * account is closed.
 */
export const isSignedOutError = (failure: unknown): boolean =>
  failure instanceof HttpError && [401, 404].includes(failure.statusCode);

/**
 * The request took too long, there were too many requests, or the service is busy or restarting. A retry may succeed.
 */
const TRANSIENT_STATUS_CODES = new Set([408, 429, 502, 503, 504]);

/**
 * Tells whether a failure is probably temporary: no complete response arrived, or the service was busy or restarting. A
 * status 500 from the service doesn't count.
 */
export const isTransient = ({ isAnswered, statusCode }: HttpError): boolean =>
  !isAnswered || TRANSIENT_STATUS_CODES.has(statusCode);

const isClientFault = ({ statusCode }: HttpError) => statusCode >= 400 && statusCode < 500 && statusCode !== 408;

/** Returns the service's own message to the user, if the service sent one. */
export const errorMessageOf = (failure: unknown): string | undefined =>
  failure instanceof HttpError && failure.isAnswered ? readTextProperty(failure.payload, 'message') : undefined;

/** Returns the service's name for the kind of error, such as "TooManyAttemptsError". */
export const errorTypeOf = (failure: unknown): string | undefined =>
  failure instanceof HttpError ? readTextProperty(failure.payload, 'type') : undefined;

function readTextProperty(record: unknown, name: string): string | undefined {
  if (typeof record !== 'object' || record === null) return undefined;
  const value = (record as Record<string, unknown>)[name];
  return typeof value === 'string' && value !== '' ? value : undefined;
}
