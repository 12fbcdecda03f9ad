/** Sends as `fetch` does, and says when the whole body has left: only this older interface knows. Its answer is a text. */
export const upload = (
  address: string,
  { method = 'POST', headers, body, credentials }: RequestInit,
  onSent: () => void,
) =>
  new Promise<Response>((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open(method, address);
    request.withCredentials = credentials === 'include';
    new Headers(headers).forEach((value, name) => {
      request.setRequestHeader(name, value);
    });
    request.upload.onload = onSent;
    request.onload = () => {
      const type = request.getResponseHeader('Content-Type') ?? '';
      resolve(
        new Response(request.responseText || null, { status: request.status, headers: { 'Content-Type': type } }),
      );
    };
    request.onerror = () => reject(new TypeError('Failed to fetch'));
    request.send(body as XMLHttpRequestBodyInit);
  });
