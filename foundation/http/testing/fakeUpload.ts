// Replaces XMLHttpRequest in tests. Uses a `fetch` that reports how much of the body has been sent.

interface Upload extends RequestInit {
  /** The part of the body that has been sent, from 0 to 1. */
  onProgress?: (share: number) => void;
}

export type UploadingFetch = (address: string, upload?: Upload) => Promise<Response>;

/**
 * Creates a fake XMLHttpRequest class. Like Firefox, it fires 'load' for the upload only when the response begins.
 * Before that, only progress events show that the whole body has left.
 */
export const createFakeUpload = (fetch: UploadingFetch) =>
  class {
    upload: { onprogress?: (progress: { loaded: number; total: number }) => void; onload?: () => void } = {};
    onload?: () => void;
    onerror?: () => void;
    status = 0;
    responseText = '';
    type = '';
    request: [method: string, address: string] = ['', ''];
    end = new AbortController();

    open(...request: [string, string]) {
      this.request = request;
    }
    setRequestHeader() {}
    getResponseHeader = () => this.type;
    abort = () => this.end.abort();

    async send(body: FormData) {
      const [method, address] = this.request;
      const { signal } = this.end;
      const onProgress = (loaded: number) => this.upload.onprogress?.({ loaded, total: 1 });
      try {
        const answer = await fetch(address, { method, body, signal, onProgress });
        this.upload.onload?.();
        this.status = answer.status;
        this.type = answer.headers.get('Content-Type') ?? '';
        this.responseText = await answer.text();
        this.onload?.();
      } catch {
        if (!signal.aborted) this.onerror?.();
      }
    }
  };
