// For texts that lie outside the service's API: catalogues, the news feed.
import { takeEarlyResponse } from './earlyRequests';

export async function fetchText(address: string, init?: RequestInit): Promise<string> {
  const ask = () => fetch(address, init);
  const response = await (takeEarlyResponse(address)?.catch(ask) ?? ask());
  if (!response.ok) throw new Error(`${address} answered with status ${response.status}`);
  return response.text();
}
