// For tests: a chat with one answered question, the next question, and the service's responses.
import { streamResponse } from '~/foundation/http/testing/fakeService';
import type { ServerChat } from '../types';
import { openPage } from './pageFixture';
// This import makes a page wait, after a reload, for the answers to questions that were sent before the reload.
import '../sending/restoredQuestions';

export const OLD_CHAT: ServerChat = {
  id: 5,
  title: 'Old',
  model: 'gpt-5',
  messages: [
    { id: 1, type: 'user', text: 'Hi' },
    { id: 2, type: 'assistant', text: 'Hello' },
  ],
};

export function openPageWithOldChat(): void {
  openPage({
    chats: [OLD_CHAT],
    folders: [{ id: 3, name: 'Work', model: 'o3' }],
    settings: { isStreamingActive: true },
  });
}

/** The question that follows after the messages of `OLD_CHAT`, and its answer, as the service stores them. */
export const NEXT_QUESTION = { id: 3, type: 'user', text: 'More' };
export const NEXT_ANSWER = { id: 4, type: 'assistant', text: 'Hello there' };

export const pairOf = (id: number, question: string, answer: string) => [
  { id, type: 'user', text: question },
  { id: id + 1, type: 'assistant', text: answer },
];

export const photo = { url: 'blob:photo', file: new File(['x'], 'photo.png', { type: 'image/png' }) };
URL.createObjectURL = () => photo.url;
/** A photo as the service stores it. */
export const PHOTO_FILE = { type: 'IMAGE', name: 'a.png', uploadUrl: '/a.png' };

export const chunk = (data: string) => ({ type: 'chunk', data });
export const END_OF_ANSWER = { type: 'finalResult', data: { mainText: '', questions: [] } };
export const streamHello = () => streamResponse(chunk('Hel'), chunk('lo'), END_OF_ANSWER);

/** Creates a streamed answer whose pieces the test writes. */
export function openStream() {
  const { readable, writable } = new TransformStream();
  const writer = writable.getWriter();
  return {
    answer: () => new Response(readable, { headers: { 'Content-Type': 'text/event-stream' } }),
    write: (piece: object) => void writer.write(new TextEncoder().encode(JSON.stringify(piece))).catch(() => {}),
    end: () => void writer.close().catch(() => {}),
  };
}

/** The notice that the chat shows below an incomplete answer. */
export const STREAMING_ERROR_NOTICE = '\n\n**streaming_error**';

/** The client stops waiting for the answer of a quick model after this time. */
export const MAX_QUICK_ANSWER_WAIT_MS = 5 * 60_000;

/**
 * Tests run once with each of these delays, because the client checks for an answer at intervals. So each run meets
 * another moment between two checks.
 */
export const DELAYS_IN_SECONDS = [0, 1, 2, 3, 4, 5, 6];
