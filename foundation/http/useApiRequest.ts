import { useCallback, useState } from 'react';
import { type HttpError, toHttpError } from './httpError';

interface RequestProgress<Answer> {
  /** The last successful response. A later failure doesn't remove it. */
  data: Answer | null;
  isLoading: boolean;
  isCalled: boolean;
  error: HttpError | null;
}

/** What `useApiRequest` returns: the function that sends the request, and the request's state. */
export interface ApiRequestState<Answer, Arguments extends unknown[] = []> extends RequestProgress<Answer> {
  isError: boolean;
  /** Runs the call. Never rejects: after a failure, resolves with the `HttpError`. */
  mutate: (...args: Arguments) => Promise<Answer | HttpError>;
  reset: () => void;
}

const UNCALLED = { data: null, isLoading: false, isCalled: false, error: null };

/**
 * Returns a function that calls the service, and the state of this call for the screen. Pass the same `call` function
 * on every render.
 */
export function useApiRequest<Answer, Arguments extends unknown[]>(
  call: (...args: Arguments) => Promise<Answer>,
): ApiRequestState<Answer, Arguments> {
  const [progress, setProgress] = useState<RequestProgress<Answer>>(UNCALLED);

  const mutate = useCallback(
    async (...args: Arguments) => {
      setProgress(({ data }) => ({ data, isLoading: true, isCalled: true, error: null }));
      try {
        const data = await call(...args);
        setProgress((current) => ({ ...current, data, isLoading: false }));
        return data;
      } catch (failure) {
        const error = toHttpError(failure);
        setProgress((current) => ({ ...current, isLoading: false, error }));
        return error;
      }
    },
    [call],
  );

  const reset = useCallback(() => setProgress(UNCALLED), []);

  return { ...progress, isError: progress.error !== null, mutate, reset };
}
