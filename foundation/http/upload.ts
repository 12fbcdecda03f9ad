/**
 * Sends a request like `fetch`, and reads the response as text. Calls `onSent` when the whole body has been sent, which
 * only XMLHttpRequest reports. May call `onSent` more than once.
 */
export const upload = (
  address: string,
  { method = 'POST', headers, body, credentials, signal }: RequestInit,
  onSent: () => void,
) =>
  new Promise<Response>((resolve, reject) => {
    signal?.throwIfAborted();
    const request = new XMLHttpRequest();
    signal?.addEventListener('abort', () => {
      request.abort();
      reject(signal.reason);
    });
    request.open(method, address);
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
