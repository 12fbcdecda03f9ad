/** The one failure of a service call. */
export class HttpError extends Error {
  override readonly name = 'HttpError';

  constructor(
    /** The answer's status; 500 when there was no answer. */
    readonly statusCode: number,
    /** The answer's decoded body, as a rule `{ message, type }`. */
    readonly payload: unknown,
    /** False when no whole answer came: nobody knows then what the service did. */
    readonly isAnswered = true,
  ) {
    super('HttpError');
  }
}

/** A failure that no answer explains: a lost network, an aborted request, a fault in our own code. */
export function toHttpError(failure: unknown): HttpError {
  if (failure instanceof HttpError) return failure;
  const type = readTextProperty(failure, 'name');
  return new HttpError(500, { message: readTextProperty(failure, 'message') ?? 'Unknown Error', type }, false);
}

/** Said by something between us and the service that got no answer from it, however well it words that. */
const GATEWAY_STATUS_CODES = new Set([502, 504]);

/**
 * The service has turned the request down, and says so. Any other failure may hide that it did what was asked: the answer
 * got lost, or something between us and the service spoke in its place. Look what became of it before asking again.
 */
export const isRefusal = (failure: HttpError): boolean =>
  failure.isAnswered &&
  !GATEWAY_STATUS_CODES.has(failure.statusCode) &&
  (isClientFault(failure) || errorMessageOf(failure) !== undefined);

/** The service's answer to "who is there?" when nobody is: the session has ended, or its account is closed. */
export const isSignedOutError = (failure: unknown): boolean =>
  failure instanceof HttpError && [401, 404].includes(failure.statusCode);

/** Too slow, too often, busy, being restarted: the same question may well be answered the next time. */
const TRANSIENT_STATUS_CODES = new Set([408, 429, 502, 503, 504]);

/** For questions that are asked again and again: this failure is one of many tries, and no answer. */
export const isTransient = ({ isAnswered, statusCode }: HttpError): boolean =>
  !isAnswered || TRANSIENT_STATUS_CODES.has(statusCode);

const isClientFault = ({ statusCode }: HttpError) => statusCode >= 400 && statusCode < 500 && statusCode !== 408;

/** The service's own words for the user, when it gave any. */
export const errorMessageOf = (failure: unknown): string | undefined =>
  failure instanceof HttpError && failure.isAnswered ? readTextProperty(failure.payload, 'message') : undefined;

/** The service's name for the kind of error, such as "TooManyAttemptsError". */
export const errorTypeOf = (failure: unknown): string | undefined =>
  failure instanceof HttpError ? readTextProperty(failure.payload, 'type') : undefined;

function readTextProperty(record: unknown, name: string): string | undefined {
  if (typeof record !== 'object' || record === null) return undefined;
  const value = (record as Record<string, unknown>)[name];
  return typeof value === 'string' && value !== '' ? value : undefined;
}
