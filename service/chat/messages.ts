// The routes for questions and answers (streamed, complete or through a job), and for the cost of a question.
import { randomUUID } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import { Hono } from 'hono';
import { z } from 'zod';
import { requireSession } from '../account/sessions';
import { type AnswerScript, createRealisticPieces, createScriptedPieces, streamPieces } from '../answer/answerStream';
import { type Answer, writeAnswer } from '../answer/answers';
import { type Knowledge, writeAssistantAnswer } from '../answer/assistantAnswers';
import { ServiceFailure } from '../failure';
import { SLOW_MODEL_IDS } from '../model/modelTables';
import {
  messageCostOf,
  requireAllowedMessageLength,
  requireModel,
  spendAssistantTokens,
  spendRequests,
} from '../payment/spending';
import { readBody } from '../request';
import type { Account, ServiceEnv, ServiceState } from '../state';
import type { AssistantRecord } from '../types';
import { addMessage, findChat, promptOf, type StoredChat } from './chatBook';

/**
 * How long a complete answer and a job take. A test's `jobMs` replaces either of them.
 */
const ANSWER_MS = 1200;
const JOB_MS = 4000;
/**
 * Used to estimate the tokens of a question, rounded up: 10 characters count as 3 tokens.
 */
const CHARACTERS_PER_TOKEN = 4;

const sentMessage = z.object({
  text: z.string(),
  chatId: z.number(),
  withPotentialQuestions: z.boolean().optional(),
  fileId: z.union([z.string(), z.number()]).nullish(),
  linksToParse: z.array(z.string()).optional(),
  model: z.string().optional(),
});

const estimate = z.object({
  text: z.string(),
  chatId: z.number(),
  promtId: z.number().nullish(),
  model: z.string(),
});

/**
 * Readers tell the two apart by whether the key `error` exists, so an error with an empty message
 * still counts as one.
 */
type Outcome = { answer: Answer } | { error: string };

interface Job {
  account: Account;
  /**
   * Missing while the job is running; this is how a poll knows that it must report "processing".
   */
  outcome?: Outcome;
}

interface Accepted {
  chat: StoredChat;
  answer: Answer;
  script?: AnswerScript;
}

function toChatAnswer({ text, model, questions }: Answer) {
  return { answer: text, chatModel: model, potentialQuestions: questions };
}

/**
 * Puts a test's settings over the written answer. A set text or error drops the written text,
 * reasoning and questions together, so an error alone gives an empty text. Without either, only
 * the reasoning or the questions that are set get replaced.
 */
function applyScript({ text, error, reasoning, questions }: AnswerScript, written: Answer): Answer {
  const isOwn = text !== undefined || error !== undefined;
  const base = isOwn ? { model: written.model, text: text ?? '', reasoning: '', questions: [] } : written;
  return { ...base, ...(reasoning !== undefined && { reasoning }), ...(questions && { questions }) };
}

function toFailure(message: string) {
  return { message, type: 'internal' };
}

/** Returns the routes that answer questions, delete messages and calculate what a question costs. */
export function messageRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  // Finished jobs stay here, so polling again returns the same outcome.
  const jobs = new Map<string, Job>();
  const routes = new Hono<ServiceEnv>();

  // Returns the first setting in the queue and counts its use. One with `times: 2` serves two
  // questions and is removed with the second, so the third question gets the next setting.
  function takeScript(): AnswerScript | undefined {
    const [script] = state.answerScripts;
    if (!script) return undefined;
    script.times -= 1;
    if (script.times <= 0) state.answerScripts.shift();
    return script;
  }

  function knowledgeOf({ files }: AssistantRecord): Knowledge[] {
    // The last part of the file's address is the document's id: "/api/documents/a1" gives "a1". If
    // no such document is stored, the file keeps its name but has no text.
    return files.map(({ name, fileUrl }) => ({
      name,
      text: state.documents.get(fileUrl.split('/').at(-1) ?? '')?.text,
    }));
  }

  /**
   * Checks whether the account can send a question. If so, subtracts the cost from the account's requests or tokens,
   * stores the question and returns the answer to it.
   */
  function acceptQuestion(account: Account, message: z.infer<typeof sentMessage>): Accepted {
    const { text, chatId, fileId, linksToParse: links, withPotentialQuestions: withQuestions } = message;
    const chat = findChat(account.chatBook, chatId);
    // A model in the message counts for this question only; the chat keeps its own.
    const model = message.model ?? chat.model;
    const document = state.documents.get(String(fileId));
    // An assistant gets the text of an attached document by its id, so `text` can be empty.
    if (!text.trim() && !document) throw new ServiceFailure(400, 'empty_message');
    // The order matters: both checks come before the payment, and the payment comes before the
    // question is stored. A refusal at any step costs nothing and leaves the chat unchanged.
    requireAllowedMessageLength(state, account, text);
    requireModel(state, account, model);
    if (chat.assistant) spendAssistantTokens(account, Math.ceil(text.length / CHARACTERS_PER_TOKEN));
    else spendRequests(state, account, messageCostOf(state, account, chat, text, model).requests);

    // Read before the question is added, so the first question of a chat has turn 0.
    const turn = chat.messages.length;
    addMessage(chat, {
      type: 'user',
      text,
      model,
      ...(document && { files: [{ type: 'FILE', name: document.name, uploadUrl: `/api/documents/${fileId}` }] }),
    });
    const prompt = promptOf(account.chatBook, chat)?.text;
    // Taken only now, so a refused question doesn't use up a test's setting.
    const script = takeScript();
    const prepared = writeAnswer({ text, model, turn, prompt, links, withQuestions });
    const written = chat.assistant
      ? writeAssistantAnswer(chat.assistant, text, knowledgeOf(chat.assistant), prepared)
      : prepared;
    return { chat, answer: script ? applyScript(script, written) : written, script };
  }

  function storeAnswer(chat: StoredChat, { text, model }: Answer): void {
    addMessage(chat, { type: 'assistant', text, model });
  }

  routes.post('/message/streaming', signedIn, async (c) => {
    const { chat, answer, script } = acceptQuestion(c.var.account, await readBody(c, sentMessage));
    // An answer that ends with an error isn't stored. If a test sets the bytes of the response (`chunks`), the answer is
    // stored only if the test sets its `text`, too.
    const isKept = script?.error === undefined && !(script?.chunks && script.text === undefined);
    const body = streamPieces(script ? createScriptedPieces(answer, script) : createRealisticPieces(answer), {
      cutAfter: script?.cutAfter,
      // Only a real Node connection has a socket. Requests that tests make inside the process have
      // none, and the optional steps then do nothing.
      drop: () => c.env?.incoming?.socket.destroy(),
      onEnd: () => {
        if (isKept) storeAnswer(chat, answer);
      },
    });
    return c.body(body, 200, { 'Content-Type': 'text/event-stream; charset=utf-8', 'Cache-Control': 'no-store' });
  });

  // Waits, and then either reports the set error without storing anything or stores the answer.
  // Complete answers and jobs both end here.
  async function finish({ chat, answer, script }: Accepted, durationMs: number): Promise<Outcome> {
    await sleep(script?.jobMs ?? durationMs);
    if (script?.error !== undefined) return { error: script.error };
    storeAnswer(chat, answer);
    return { answer };
  }

  function startJob(account: Account, accepted: Accepted): string {
    const job: Job = { account };
    const jobId = randomUUID();
    jobs.set(jobId, job);
    // Not awaited, so the client gets the id at once. A set error arrives as an outcome and not as
    // a rejection, so the job records it, too.
    void finish(accepted, JOB_MS).then((outcome) => {
      job.outcome = outcome;
    });
    return jobId;
  }

  routes.post('/message', signedIn, async (c) => {
    const accepted = acceptQuestion(c.var.account, await readBody(c, sentMessage));
    // Looks at the model that answers, which the message may have chosen, and not at the chat's
    // model.
    const isSlow = accepted.chat.assistant !== null || SLOW_MODEL_IDS.has(accepted.answer.model);
    if (isSlow) return c.json({ jobId: startJob(c.var.account, accepted) });
    const outcome = await finish(accepted, ANSWER_MS);
    return 'error' in outcome ? c.json(toFailure(outcome.error), 500) : c.json(toChatAnswer(outcome.answer));
  });

  routes.get('/jobs/:jobId', signedIn, (c) => {
    const job = jobs.get(c.req.param('jobId'));
    // An unknown id gives undefined, which never equals the account, so a missing job and another
    // account's job get the same refusal.
    if (job?.account !== c.var.account) throw new ServiceFailure(404, 'unknown_job');
    const { outcome } = job;
    if (!outcome) return c.json({ status: 'processing' });
    if ('error' in outcome) return c.json({ status: 'error', data: toFailure(outcome.error) });
    return c.json({ status: 'completed', data: toChatAnswer(outcome.answer) });
  });

  routes.get('/message/chat/:chatId', signedIn, (c) =>
    c.json(findChat(c.var.account.chatBook, Number(c.req.param('chatId'))).messages),
  );

  routes.delete('/message/', signedIn, async (c) => {
    const { chatId, messageIds } = await readBody(c, z.object({ chatId: z.number(), messageIds: z.array(z.number()) }));
    const chat = findChat(c.var.account.chatBook, chatId);
    // Ids that aren't in this chat have no effect, even if they belong to another chat of the
    // account.
    chat.messages = chat.messages.filter(({ id }) => !messageIds.includes(id));
    return c.json({});
  });

  routes.post('/message/context/calculate', signedIn, async (c) => {
    const { text, chatId, model } = await readBody(c, estimate);
    const { account } = c.var;
    // Uses the same calculation as sending does, but subtracts nothing. The chat must belong to
    // the account.
    const { coefficient, requests } = messageCostOf(state, account, findChat(account.chatBook, chatId), text, model);
    return c.json({ requestLengthCoefficient: coefficient, decreasedRequestCount: requests });
  });

  return routes;
}
