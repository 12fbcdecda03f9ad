// Speaking with the service: hearing an answer, dictating, and realtime conversations.
import { getPlatformCode } from '~/foundation/config/platformInfo';
import { httpClient } from '~/foundation/http/httpClient';
import { currentLanguage } from '~/foundation/shell/language';
import type { RealtimeModelId } from '~/models/modelIds';

/** The message as a sound. */
export const fetchMessageSpeech = (messageId: number) => httpClient.postData<Blob>('/speech', { messageId });

/** What was said; an empty text when nothing was heard. */
export async function transcribeVoice(recording: File, signal?: AbortSignal): Promise<string> {
  const form = new FormData();
  form.append('voice', recording);
  form.append('lang', currentLanguage());
  form.append('from', String(getPlatformCode()));
  return (await httpClient.postData<{ text?: string }>('/file/audio', form, { signal })).text ?? '';
}

export type RealtimeVoice = 'alloy' | 'ash' | 'ballad' | 'coral' | 'echo' | 'sage' | 'shimmer' | 'verse';

export interface CallSettings {
  instructions: string;
  model: RealtimeModelId;
  voice: RealtimeVoice;
}

interface RealtimeSession {
  sessionId: string;
  /** The key to the connection. */
  token: string;
}

export const createRealtimeSession = (settings: CallSettings, signal?: AbortSignal) =>
  httpClient.postData<RealtimeSession>('/realtime/session', settings, { signal });

/** Takes the browser's offer to the model and resolves with the model's answer to it. */
export async function connectRealtimeSession(
  { sessionId, token }: RealtimeSession,
  sdp: string,
  signal?: AbortSignal,
): Promise<string> {
  const request = { sessionId, connectionKey: token, sdp };
  return (await httpClient.postData<{ token: string }>('/realtime/connection', request, { signal })).token;
}

export interface RealtimeUsage {
  inputTextTokens: number;
  inputAudioTokens: number;
  outputTextTokens: number;
  outputAudioTokens: number;
}

export type RealtimeReport = { transcript: string } | { tokens: RealtimeUsage };

/** Tells what was said or used, for which the service charges. Resolves with the requests that are left. */
export async function completeRealtimeSession(sessionId: string, report: RealtimeReport): Promise<number> {
  const answer = await httpClient.postData<{ leftAnswersCount: number }>('/realtime/complete', {
    sessionId,
    ...report,
  });
  return answer.leftAnswersCount;
}
