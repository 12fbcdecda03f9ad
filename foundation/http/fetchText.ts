// Fetches texts that aren't part of the service's API, such as the interface texts and the news feed.
import { takeEarlyResponse } from './earlyRequests';

/** Returns the text of a file. If the script in the page's `<head>` has already requested it, uses that response. */
export async function fetchText(address: string, init?: RequestInit): Promise<string> {
  const ask = () => fetch(address, init);
  const response = await (takeEarlyResponse(address)?.catch(ask) ?? ask());
  if (!response.ok) throw new Error(`${address} answered with status ${response.status}`);
  return response.text();
}
