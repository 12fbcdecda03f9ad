let isLeavingPage = false;
if (typeof window !== 'undefined') {
  for (const type of ['pagehide', 'pageshow']) {
    window.addEventListener(type, () => {
      isLeavingPage = type === 'pagehide';
    });
  }
}

/**
 * Tells whether the browser would cancel a request that must outlive the page, because the user is leaving the page now.
 * Only a synchronous request gets through then. Firefox before 133 doesn't have `keepalive`, and users can switch it off
 * in later versions.
 */
export const mustSendSynchronously = ({ keepalive }: RequestInit): boolean =>
  isLeavingPage && Boolean(keepalive) && !('keepalive' in Request.prototype);

/**
 * Sends a request like `fetch`, and reads the response as text. Calls `onSent` when the whole body has been sent, which
 * only XMLHttpRequest reports. May call `onSent` more than once.
 */
export const upload = (
  address: string,
  { method = 'POST', headers, body, credentials, signal, keepalive }: RequestInit,
  onSent = () => {},
) =>
  new Promise<Response>((resolve, reject) => {
    signal?.throwIfAborted();
    const request = new XMLHttpRequest();
    signal?.addEventListener('abort', () => {
      request.abort();
      reject(signal.reason);
    });
    request.open(method, address, !mustSendSynchronously({ keepalive }));
    request.withCredentials = credentials === 'include';
    new Headers(headers).forEach((value, name) => {
      request.setRequestHeader(name, value);
    });
    request.upload.onload = onSent;
    // Firefox fires 'load' for an upload only when the response begins, which may take minutes.
    request.upload.onprogress = ({ loaded, total }) => {
      if (loaded === total) onSent();
    };
    request.onload = () => {
      const type = request.getResponseHeader('Content-Type') ?? '';
      resolve(
        new Response(request.responseText || null, { status: request.status, headers: { 'Content-Type': type } }),
      );
    };
    request.onerror = () => reject(new TypeError('Failed to fetch'));
    request.send(body as XMLHttpRequestBodyInit);
  });
