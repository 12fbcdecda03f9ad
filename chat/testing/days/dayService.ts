// A small fake of the service, for tests that simulate a user's day. Its answers take time, and it completes them even
// if the page is closed. It reports a fault if the user pays twice for an answer.
import type { UserRecord } from '~/foundation/api/types';
import type { Attachment } from '~/messages/types';
import type { SendMessageBody, ServerChat, ServerMessage } from '../../types';
import type { Clock } from './clock';
import type { ConnectionRequest } from './connection';
import { isForSeveralModels, namesInText } from './questions';
import type { Random } from './random';

const SECOND = 1000;
const MINUTE = 60 * SECOND;

type Kind = 'streamed' | 'whole' | 'photos' | 'slow';

/** During this time, an open question may still get its answer, so it is a fault if the user pays for it again. */
const CLOSED_AFTER_MS: Record<Kind, number> = {
  streamed: 5 * MINUTE,
  whole: 5 * MINUTE,
  photos: 5 * MINUTE,
  slow: 20 * MINUTE,
};

/**
 * The shortest and the longest time that an answer takes. The longest time is below `CLOSED_AFTER_MS`, so that each
 * answer arrives while its question still counts as open.
 */
const TAKES_MS: Record<Kind, [least: number, most: number]> = {
  streamed: [2 * SECOND, 4 * MINUTE],
  whole: [1 * SECOND, 4 * MINUTE],
  photos: [3 * SECOND, 4 * MINUTE],
  slow: [5 * SECOND, 18 * MINUTE],
};

export const SLOW_MODEL = 'o3-pro';
export const QUICK_MODEL = 'gpt-5';

export interface Order {
  id: number;
  names: string[];
  words: string;
  requestId: number;
  chat: StoredChat;
  kind: Kind;
  paidAt: number;
  /** "whole": the complete answer is stored in the chat. */
  state: 'open' | 'whole' | 'failed';
  /** The user no longer waits for this answer, and has insisted on another one. */
  isGivenUp?: boolean;
}

type StoredMessage = ServerMessage & { text: string };
type StoredChat = Omit<ServerChat, 'messages'> & { messages: StoredMessage[]; usedAt: number };

interface Job {
  status: 'processing' | 'completed' | 'error';
  data?: unknown;
}

interface ServiceOptions {
  user: UserRecord;
  clock: Clock;
  chance: Random;
  /** A third of this is the probability that the model's answer fails, breaks off or never comes. */
  trouble: number;
  note: (text: string) => void;
}

export type DayService = ReturnType<typeof createDayService>;

export function createDayService({ user, clock, chance, trouble, note }: ServiceOptions) {
  const timers = clock.createTimers();
  const chats = new Map<number, StoredChat>();
  const folders: { id: number; name: string }[] = [];
  const jobs = new Map<string, Job>();
  /** The texts of documents, by the documents' ids. */
  const documents = new Map<string | number, string>();
  const orders: Order[] = [];
  const faults: string[] = [];
  /** The questions and files that the user has deleted or replaced. Each is listed by its name, such as "Q7". */
  const dropped = new Set<string>();
  let lastId = 100;
  const nextId = () => {
    lastId += 1;
    return lastId;
  };

  function addChat(fields: Pick<ServerChat, 'title' | 'model' | 'folderId' | 'assistant'>): StoredChat {
    const chat = { id: nextId(), category: 'common', ...fields, messages: [], usedAt: clock.now() };
    chats.set(chat.id, chat);
    return chat;
  }

  function store(chat: StoredChat, type: ServerMessage['type'], text: string, files?: Attachment[]): void {
    const createdAt = new Date(clock.now()).toISOString();
    chat.messages.push({ id: nextId(), type, text, model: chat.model, files, createdAt });
    chat.usedAt = clock.now();
  }

  /** Stores a question. At random, leaves out the text of its document, because the real service may do that, too. */
  function storeQuestion(chat: StoredChat, { text, fileId }: SendMessageBody): void {
    if (fileId === undefined) {
      store(chat, 'user', asStored(text));
    } else {
      const kept = chance.is(0.5) ? text : text.replace(documents.get(fileId) ?? '', '');
      store(chat, 'user', asStored(kept), [{ type: 'FILE', name: `${fileId}`, uploadUrl: `/documents/${fileId}` }]);
    }
  }

  const isStillOpen = ({ state, paidAt, kind }: Order) =>
    state === 'open' && clock.now() - paidAt < CLOSED_AFTER_MS[kind];

  const isTwin = (order: Order) => orders.some((other) => other !== order && other.requestId === order.requestId);

  /** Takes the payment for a question. Reports a fault if the user has already paid for an answer to it. */
  function pay(request: ConnectionRequest, chat: StoredChat, kind: Kind, words: string): Order {
    const names = [...new Set(namesInText(words))];
    for (const earlier of orders) {
      const again = earlier.names.filter((name) => names.includes(name) && !dropped.has(name));
      // These payments are no fault: the user has insisted on another answer, the network has delivered the request
      // twice, or a question to several models is paid for in each of their chats.
      const isOther =
        earlier.isGivenUp ||
        earlier.requestId === request.id ||
        isTwin(earlier) ||
        (isForSeveralModels(words) && earlier.chat !== chat);
      if (again.length === 0 || isOther || !(isStillOpen(earlier) || earlier.state === 'whole')) continue;
      const reason = earlier.state === 'whole' ? 'has been answered' : 'is being answered';
      faults.push(`${again.join()} is paid for again while it ${reason}`);
      note(`  FAULT: ${faults.at(-1)}`);
    }
    const order: Order = {
      id: orders.length + 1,
      names,
      words,
      requestId: request.id,
      chat,
      kind,
      paidAt: clock.now(),
      state: 'open',
    };
    orders.push(order);
    note(`  service: order ${order.id} (${kind}) for ${names.join()} in chat ${chat.id}`);
    return order;
  }

  function giveUp(names: string[]): void {
    for (const order of orders.filter((order) => order.names.some((name) => names.includes(name)))) {
      order.isGivenUp = true;
      note(`  he insists: order ${order.id} is given up`);
    }
  }

  /** Returns how long an answer takes. Most answers come soon. */
  function drawTime(kind: Kind): number {
    const [least, most] = TAKES_MS[kind];
    return chance.is(0.6) ? chance.between(least, least + 20 * SECOND) : chance.between(least, most);
  }

  const wordsOf = ({ text, fileId = '' }: SendMessageBody): string => `${text} ${fileId}`;

  type Outcome = 'whole' | 'fails' | 'is forgotten';
  const drawOutcome = (): Outcome =>
    chance.is(trouble / 3) ? chance.oneOf<Outcome>({ fails: 2, 'is forgotten': 1 }) : 'whole';

  const writeAnswer = ({ id, names }: Order): string =>
    `Answer ${id} on ${names.join()}.\n\nIt has some lines,\nand an end.${chance.pick(['', '\n'])}`;

  /** Sometimes changes the whitespace in a text, because the real service may do that when it stores a text. */
  const asStored = (text: string): string =>
    chance.oneOf({ same: 3, trimmed: 2, returns: 1 }) === 'same' ? text : text.trimEnd().replaceAll('\n', '\r\n');

  function finish(order: Order, text: string): void {
    store(order.chat, 'assistant', asStored(text));
    order.state = 'whole';
    note(`  service: answer ${order.id} is stored`);
  }

  function fail(order: Order): void {
    order.state = 'failed';
    note(`  service: answer ${order.id} has failed`);
  }

  const failure = { message: 'The model has failed', type: 'internal' };

  function stream(request: ConnectionRequest, order: Order): void {
    const text = writeAnswer(order);
    const pieces = text.match(/[\s\S]{1,12}/g) ?? [];
    const outcome = drawOutcome();
    const count = outcome === 'whole' ? pieces.length : chance.between(0, pieces.length - 1);
    const takes = drawTime('streamed');
    // Some models think for a long time before they write.
    const begins = chance.is(0.2) ? takes * 0.9 : Math.min(takes / 4, 2 * SECOND);
    const answer = request.replyInPieces();
    for (let piece = 0; piece < count; piece += 1) {
      const at = begins + ((takes - begins) * piece) / pieces.length;
      timers.setTimeout(() => answer.push({ type: 'chunk', data: pieces[piece] }), at);
    }
    timers.setTimeout(() => {
      if (outcome === 'is forgotten') return answer.end();
      if (outcome === 'fails') {
        answer.push({ type: 'streamingError', data: '' });
        answer.end();
        if (count > 0 && chance.is(0.4)) store(order.chat, 'assistant', pieces.slice(0, count).join(''));
        return fail(order);
      }
      answer.push({ type: 'finalResult', data: { mainText: chance.pick(['', text]), questions: [] } });
      answer.end();
      timers.setTimeout(() => finish(order, text), chance.between(0, 2 * SECOND));
    }, takes);
  }

  /** Prepares an answer that is sent only when it is complete. */
  function prepare(order: Order, onEnd: (status: number, answer: object) => void): void {
    const outcome = drawOutcome();
    // A gateway between the page and the service waits at most 20 minutes for a response.
    if (outcome === 'is forgotten') return void timers.setTimeout(() => onEnd(504, {}), 20 * MINUTE);
    timers.setTimeout(() => {
      if (outcome === 'fails') {
        fail(order);
        return onEnd(500, failure);
      }
      const text = writeAnswer(order);
      finish(order, text);
      onEnd(200, { answer: text, text, chatModel: order.chat.model, potentialQuestions: [] });
    }, drawTime(order.kind));
  }

  function startJob(order: Order): string {
    const jobId = `job-${order.id}`;
    const job: Job = { status: 'processing' };
    jobs.set(jobId, job);
    prepare(order, (status, data) => {
      if (status !== 504) Object.assign(job, { status: status === 200 ? 'completed' : 'error', data });
    });
    return jobId;
  }

  const listed = (chat: StoredChat, isNamed = false) => ({ ...chat, messages: isNamed ? chat.messages : [] });
  const newest = (isAssistant = false, inFolder = 0) =>
    [...chats.values()]
      .filter(({ assistant, folderId }) => Boolean(assistant) === isAssistant && (folderId ?? 0) === inFolder)
      .sort((one, other) => other.usedAt - one.usedAt || other.id - one.id);

  const routes: Record<string, (request: ConnectionRequest, id: string) => void> = {
    'GET /message/contexts/': ({ reply }, id) =>
      reply(200, {
        // This list contains no chats of assistants, even if the path contains the id of one. The real service may also
        // leave out such a chat.
        chats: newest().map((chat) => listed(chat, chat.id === Number(id))),
      }),
    'POST /message/assistants': ({ reply }) =>
      reply(200, { chats: newest(true).map((chat) => listed(chat)), hasMoreChats: false }),
    'POST /message/contexts': ({ reply }) =>
      reply(200, { chats: newest().map((chat) => listed(chat)), hasMoreChats: false }),
    'GET /folder': ({ reply }) =>
      reply(
        200,
        folders.map((folder) => ({ ...folder, chats: newest(false, folder.id).map((chat) => listed(chat)) })),
      ),
    'GET /user': ({ reply }) => reply(200, user),
    'GET /user/answers-count/v2': ({ reply }) => reply(200, { leftAnswersCount: 1000 }),
    'POST /message/context/calculate': ({ reply }) =>
      reply(200, { requestLengthCoefficient: 1, decreasedRequestCount: 1 }),
    'POST /message/context': ({ reply, body }) => {
      const { title, chatModel: model, folderId } = body;
      const chat = addChat({ title: title.slice(0, 150), model, folderId });
      note(`  service: chat ${chat.id} is made for ${namesInText(title).join()}`);
      reply(200, listed(chat));
    },
    'GET /message/context/': ({ reply }, id) =>
      chats.has(Number(id)) ? reply(200, { id: Number(id), category: 'common' }) : reply(404, failure),
    'POST /message/change-context-model': ({ reply, body }) => {
      const chat = chats.get(body.chatId);
      if (chat && body.chatModel) chat.model = body.chatModel;
      if (chat && body.title) chat.title = body.title;
      if (chat && body.folderId !== undefined) chat.folderId = body.folderId;
      reply(chat || body.chatId === 0 ? 200 : 404, {});
    },
    'DELETE /message/context': ({ reply, body }) => {
      for (const id of body.chatId) chats.delete(id);
      reply(200);
    },
    'GET /message/chat/': ({ reply }, id) => {
      const chat = chats.get(Number(id));
      reply(chat ? 200 : 404, chat ? [...chat.messages] : failure);
    },
    'DELETE /message/': ({ reply, body }) => {
      const chat = chats.get(body.chatId);
      if (chat) chat.messages = chat.messages.filter(({ id }) => !body.messageIds.includes(id));
      reply(chat ? 200 : 404);
    },
    'POST /message/streaming': (request) => {
      const chat = chats.get(request.body.chatId);
      if (!chat) return request.reply(404, failure);
      const order = pay(request, chat, 'streamed', wordsOf(request.body));
      storeQuestion(chat, request.body);
      stream(request, order);
    },
    'POST /message': (request) => {
      const { chatId, model } = request.body;
      const chat = chats.get(chatId);
      if (!chat) return request.reply(404, failure);
      const isSlow = Boolean(chat.assistant) || (model ?? chat.model) === SLOW_MODEL;
      const order = pay(request, chat, isSlow ? 'slow' : 'whole', wordsOf(request.body));
      storeQuestion(chat, request.body);
      if (isSlow) request.reply(200, { jobId: startJob(order) });
      else prepare(order, request.reply);
    },
    'GET /jobs/': ({ reply }, id) => {
      const job = jobs.get(id);
      reply(job ? 200 : 404, job ? { ...job } : failure);
    },
    'POST /file/parse-file-formdata': ({ reply, form }) => {
      const { name } = (form as FormData).get('file') as File;
      documents.set(name, `${name} has some lines,\nand an end.`);
      reply(200, { text: documents.get(name), fileId: name });
    },
    /** The service stores a question about photos together with its answer. */
    'POST /file/recognize': (request) => {
      const form = request.form as FormData;
      const chat = chats.get(Number(form.get('chatContextId')));
      if (!chat) return request.reply(404, failure);
      const elsewhere = form.getAll('imageUrls').map((address) => String(address).replace(/.*\//, ''));
      const photos = [...form.getAll('images').map((file) => (file as File).name), ...elsewhere];
      const caption = String(form.get('caption') ?? '');
      const order = pay(request, chat, 'photos', `${caption} ${photos.join(' ')}`);
      prepare(order, (status, answer) => {
        if (status === 200) {
          const files = photos.map((name) => ({ type: 'IMAGE' as const, name, uploadUrl: `/photos/${name}` }));
          const [reply] = chat.messages.splice(-1);
          store(chat, 'user', caption, files);
          if (reply) chat.messages.push({ ...reply, id: nextId() });
        }
        request.reply(status, answer);
      });
    },
  };

  function serve(request: ConnectionRequest): void {
    const [, road = '', id = ''] = /^(.*?\/)([^/]*)$/.exec(request.call) ?? [];
    const route = routes[request.call] ?? routes[road];
    if (!route) throw new Error(`The service of these days doesn't know ${request.call}`);
    route(request, id);
  }

  return { serve, addChat, giveUp, chats, folders, orders, isTwin, faults, dropped };
}
