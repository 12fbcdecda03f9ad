// For texts that lie outside the service's API: catalogues, the news feed.
import { takeEarlyAnswer } from './earlyRequests';
import { HttpError, toHttpError } from './httpError';

export async function fetchText(address: string, init?: RequestInit): Promise<string> {
  const ask = () => fetch(address, init);
  try {
    const response = await (takeEarlyAnswer(address)?.catch(ask) ?? ask());
    const text = await response.text();
    if (!response.ok) throw new HttpError(response.status, text);
    return text;
  } catch (failure) {
    throw toHttpError(failure);
  }
}
