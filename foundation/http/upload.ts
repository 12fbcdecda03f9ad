/** Sends as `fetch` does, and says when the whole body has left: only this older interface knows. */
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
    request.responseType = 'blob';
    request.upload.onload = onSent;
    request.onload = () => {
      const type = request.getResponseHeader('Content-Type') ?? '';
      const answer: Blob = request.response;
      resolve(
        new Response(answer.size > 0 ? answer : null, { status: request.status, headers: { 'Content-Type': type } }),
      );
    };
    request.onerror = () => reject(new TypeError('Failed to fetch'));
    request.send(body as XMLHttpRequestBodyInit);
  });
