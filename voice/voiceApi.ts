// Requests for reading aloud, dictation and realtime calls.
import { getPlatformCode } from '~/foundation/config/platformInfo';
import { httpClient } from '~/foundation/http/httpClient';
import { currentLanguage } from '~/foundation/shell/language';
import type { RealtimeModelId } from '~/models/modelIds';

/** Returns a sound file in which the message is read aloud. */
export const fetchMessageSpeech = (messageId: number) => httpClient.postData<Blob>('/speech', { messageId });

/** Returns what is said in a recording as text, or an empty text if nothing was heard. */
export async function transcribeVoice(recording: File, signal?: AbortSignal): Promise<string> {
  const form = new FormData();
  form.append('voice', recording);
  form.append('lang', currentLanguage());
  form.append('from', String(getPlatformCode()));
  return (await httpClient.postData<{ text?: string }>('/file/audio', form, { signal })).text ?? '';
}

/**
 * The model's voice in a realtime call. Stored in local storage under `realtime_voice`, so the values must stay as they
 * are.
 */
export type RealtimeVoice = 'alloy' | 'ash' | 'ballad' | 'coral' | 'echo' | 'sage' | 'shimmer' | 'verse';

/** What the user chooses for a realtime call. */
export interface CallSettings {
  instructions: string;
  model: RealtimeModelId;
  voice: RealtimeVoice;
}

interface RealtimeSession {
  sessionId: string;
  /** The key that `connectRealtimeSession` needs to connect the browser to the model. */
  token: string;
}

/** Asks the service for a new realtime call. */
export const createRealtimeSession = (settings: CallSettings, signal?: AbortSignal) =>
  httpClient.postData<RealtimeSession>('/realtime/session', settings, { signal });

/** Sends the browser's WebRTC offer to the model, and resolves with the model's answer to it. */
export async function connectRealtimeSession(
  { sessionId, token }: RealtimeSession,
  sdp: string,
  signal?: AbortSignal,
): Promise<string> {
  const request = { sessionId, connectionKey: token, sdp };
  return (await httpClient.postData<{ token: string }>('/realtime/connection', request, { signal })).token;
}

/** How many tokens of text and sound one answer of the model has used. A realtime call has many answers. */
export interface RealtimeUsage {
  inputTextTokens: number;
  inputAudioTokens: number;
  outputTextTokens: number;
  outputAudioTokens: number;
}

/** What the client reports to the service during a call: what the model has said, or the used tokens. */
export type RealtimeReport = { transcript: string } | { tokens: RealtimeUsage };

/**
 * Reports what the model has said, or the used tokens, for which the service charges. Called several times during a
 * call, and doesn't end the call. Resolves with the number of requests that the user has left.
 */
export async function completeRealtimeSession(sessionId: string, report: RealtimeReport): Promise<number> {
  const answer = await httpClient.postData<{ leftAnswersCount: number }>('/realtime/complete', {
    sessionId,
    ...report,
  });
  return answer.leftAnswersCount;
}
