// Simulates the connection between a page and the service, with the faults of a mobile network.
import type { UploadingFetch } from '~/foundation/http/testing/fakeUpload';
import type { Clock } from './clock';
import type { Random } from './random';

export interface ConnectionRequest {
  /** The number of the request. If the network delivers a request twice, both have the same number. */
  id: number;
  /** Method and path, such as "POST /message". */
  call: string;
  // biome-ignore lint/suspicious/noExplicitAny: a page can send any body.
  body: any;
  form?: FormData;
  reply: (status: number, answer?: unknown) => void;
  /** Responds with a stream, for an answer that is sent while it is written. */
  replyInPieces: () => { push: (piece: object) => void; end: () => void };
}

interface ConnectionOptions {
  clock: Clock;
  chance: Random;
  /** The probability that something goes wrong with a request, or with the stream of its answer. */
  trouble: number;
  serve: (request: ConnectionRequest) => void;
  note: (text: string) => void;
}

type Fate = 'fine' | 'never arrives' | 'unheard' | 'refused' | 'cut by a gateway' | 'twice' | 'slow';

const SECOND = 1000;
/** Uploads take this many times longer than other requests. */
const UPLOAD_TAKES = 10;
/** The browser reports that an upload is complete this long after the service has received it. */
const PROGRESS_MS = 50;
const IS_PAID = /^POST \/(message|message\/streaming|file\/recognize)$/;
const REFUSALS: [status: number, type: string][] = [
  [403, 'SubscriptionNotLeftAnswerCountError'],
  [429, 'TooManyAttemptsError'],
  [500, 'internal'],
  [503, 'busy'],
];

export function createConnection({ clock, chance, trouble, serve, note }: ConnectionOptions) {
  const timers = clock.createTimers();
  const state = { isOff: false, trouble };
  /** The open requests. Each function ends one of them when the connection breaks. */
  const open = new Set<() => void>();
  let lastId = 0;

  function drawFate(call: string): Fate {
    if (!chance.is(state.trouble)) return 'fine';
    if (IS_PAID.test(call)) {
      return chance.oneOf<Fate>({
        unheard: 4,
        'never arrives': 2,
        refused: 2,
        'cut by a gateway': 1,
        twice: 1,
        slow: 2,
      });
    }
    return chance.oneOf<Fate>({ unheard: 2, 'never arrives': 2, refused: 1, slow: 2 });
  }

  /** Creates the `fetch` of one page. Once the page has ended, it receives no more responses. */
  const createFetch =
    (isThere: () => boolean): UploadingFetch =>
    (url, { method = 'GET', body, signal, onProgress } = {}) =>
      new Promise<Response>((resolve, reject) => {
        const call = `${method} ${url.slice(url.indexOf('/api') + '/api'.length)}`;
        let isOpen = true;
        let stream: ReadableStreamDefaultController<Uint8Array> | undefined;
        const isHeard = () => isOpen && isThere();

        function end(): void {
          isOpen = false;
          open.delete(lose);
          signal?.removeEventListener('abort', giveUp);
        }
        function breakOff(reason: unknown): void {
          if (!isHeard()) return;
          end();
          reject(reason);
          stream?.error(reason);
        }
        const lose = () => breakOff(new TypeError('Failed to fetch'));
        const giveUp = () => breakOff(signal?.reason);
        function answer(response: Response): void {
          if (!isHeard()) return;
          if (!stream) end();
          resolve(response);
        }

        function replyInPieces() {
          const encoder = new TextEncoder();
          const body = new ReadableStream<Uint8Array>({
            start: (controller) => {
              stream = controller;
            },
            cancel: end,
          });
          answer(new Response(body, { headers: { 'Content-Type': 'text/event-stream' } }));
          let left = chance.is(state.trouble) ? chance.between(1, 6) : Number.POSITIVE_INFINITY;
          const close = () => {
            if (!isHeard()) return;
            end();
            stream?.close();
          };
          return {
            push(piece: object) {
              if (left > 0 && isHeard()) stream?.enqueue(encoder.encode(JSON.stringify(piece)));
              left -= 1;
              if (left !== 0 || !isHeard()) return;
              const how = chance.oneOf({ breaks: 2, 'seems to end': 1, 'falls silent': 1 });
              note(`  line: the stream ${how}`);
              if (how === 'breaks') lose();
              else if (how === 'seems to end') close();
            },
            end: () => {
              if (left > 0) close();
            },
          };
        }

        if (signal?.aborted) return giveUp();
        signal?.addEventListener('abort', giveUp);
        open.add(lose);
        if (state.isOff) return void timers.setTimeout(lose, 5);

        const fate = drawFate(call);
        if (fate !== 'fine') note(`  line: ${call} ${fate}`);
        lastId += 1;
        const request: ConnectionRequest = {
          id: lastId,
          call,
          body: typeof body === 'string' ? JSON.parse(body) : {},
          form: body instanceof FormData ? body : undefined,
          reply: (status, given = {}) =>
            void timers.setTimeout(() => answer(Response.json(given, { status })), chance.between(20, 200)),
          replyInPieces,
        };
        const unheard: ConnectionRequest = {
          ...request,
          reply: () => {},
          replyInPieces: () => ({ push: () => {}, end: () => {} }),
        };
        const onWay = fate === 'slow' ? chance.between(1 * SECOND, 8 * SECOND) : chance.between(20, 200);
        const arrivesAfter = onProgress ? UPLOAD_TAKES * onWay : onWay;
        const arrive = (arriving: ConnectionRequest, ms = arrivesAfter) =>
          timers.setTimeout(() => {
            // An upload or a slow request is lost together with the connection or the page. Other requests still arrive
            // a moment later.
            if (isHeard() || (!onProgress && arrivesAfter < SECOND)) serve(arriving);
          }, ms);
        if (onProgress) {
          const tell = (share: number, ms: number) => timers.setTimeout(() => isHeard() && onProgress(share), ms);
          tell(0.5, arrivesAfter / 2);
          // The browser may report a complete upload although the request is lost.
          if (fate !== 'never arrives' || chance.is(0.5)) tell(1, arrivesAfter + PROGRESS_MS);
        }

        switch (fate) {
          case 'never arrives':
            timers.setTimeout(lose, chance.between(100, 20 * SECOND));
            break;
          case 'refused': {
            const [status, type] = chance.pick(IS_PAID.test(call) ? REFUSALS : REFUSALS.slice(1));
            request.reply(status, { message: `Refused: ${type}`, type });
            break;
          }
          case 'unheard':
            arrive(unheard);
            timers.setTimeout(lose, arrivesAfter + chance.between(100, 40 * SECOND));
            break;
          case 'cut by a gateway': {
            const page = new Response('<h1>Gateway</h1>', {
              status: chance.pick([502, 504]),
              headers: { 'Content-Type': 'text/html' },
            });
            arrive(unheard);
            timers.setTimeout(() => answer(page), arrivesAfter + chance.between(1 * SECOND, 60 * SECOND));
            break;
          }
          case 'twice':
            // The browser sends the request again, and receives only the second response.
            arrive(unheard);
            arrive(request, arrivesAfter + chance.between(10, 3 * SECOND));
            break;
          default:
            arrive(request);
        }
      });

  return {
    state,
    createFetch,
    /** Goes offline, and ends all open requests. */
    goOff() {
      state.isOff = true;
      for (const lose of [...open]) lose();
    },
    goOn() {
      state.isOff = false;
    },
  };
}
