// Fetches pictures and films, which can be on any host.
import { decodeBase64 } from '~/foundation/native/base64';
import { nativeBridge } from '~/foundation/native/nativeBridge';

/**
 * Tells whether the file is on another host than the page. In the phone app, photos that are stored on the phone have
 * addresses on the page's host. Native code can't fetch these, but the page can.
 */
const isOnOtherHost = (address: string): boolean =>
  /^https?:/i.test(address) && !address.startsWith(`${window.location.origin}/`);

/** Fetches a file. In the phone app, native code fetches files of other hosts, because CORS can stop the web view. */
export async function fetchBlob(address: string): Promise<Blob> {
  if (nativeBridge().isNative && isOnOtherHost(address)) return fetchThroughPhone(address);
  // If the page shows the file already, Chrome answers from its cache. This answer lacks the CORS headers if the host
  // sends them only to requests with an `Origin`. So the second request ignores the cache.
  const response = await fetch(address).catch(() => fetch(address, { cache: 'reload' }));
  if (!response.ok) throw new Error(`Error loading file: ${response.status} ${response.statusText}`);
  return response.blob();
}

async function fetchThroughPhone(address: string): Promise<Blob> {
  const { status, headers, data } = await nativeBridge().http.get(address, { responseType: 'blob' });
  if (status !== 200) throw new Error(`Error loading file: ${status}`);
  const type = headers['Content-Type'] ?? headers['content-type'] ?? 'image/png';
  return new Blob([decodeBase64(String(data))], { type });
}

export async function fetchFile(address: string, name: string): Promise<File> {
  const blob = await fetchBlob(address);
  return new File([blob], name, { type: blob.type });
}

/** Throws if the file isn't a picture, whatever type its host has sent. */
export async function assertIsPicture(file: Blob): Promise<void> {
  const picture = new Image();
  picture.src = URL.createObjectURL(file);
  await picture.decode().finally(() => URL.revokeObjectURL(picture.src));
}
