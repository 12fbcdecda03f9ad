import { useCallback, useState } from 'react';
import { type HttpError, toHttpError } from './httpError';

interface RequestProgress<Answer> {
  /** The last answer; a later failure leaves it in place. */
  data: Answer | null;
  isLoading: boolean;
  isCalled: boolean;
  error: HttpError | null;
}

export interface ApiRequestState<Answer, Arguments extends unknown[] = []> extends RequestProgress<Answer> {
  isError: boolean;
  /** Runs the call. Never rejects: a failure is the `HttpError` that it resolves with. */
  mutate: (...args: Arguments) => Promise<Answer | HttpError>;
  reset: () => void;
}

const UNCALLED = { data: null, isLoading: false, isCalled: false, error: null };

/** A service call with the state that a screen draws. Hand in the same function on every render. */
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
