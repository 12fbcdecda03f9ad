// Of all that the model tells about a conversation, the service wants to know two things: what was said, and how much
// was used.
import type { RealtimeReport } from '../voiceApi';

interface TokenDetails {
  text_tokens?: number;
  audio_tokens?: number;
}

interface CallEvent {
  type?: string;
  transcript?: string;
  response?: { usage?: { input_token_details?: TokenDetails; output_token_details?: TokenDetails } | null };
}

function parseEvent(data: unknown): CallEvent | undefined {
  try {
    return JSON.parse(String(data)) ?? undefined;
  } catch {
    return undefined;
  }
}

/** Older models leave "output" out. */
const TRANSCRIPT = /^response\.(output_)?audio_transcript\.done$/;

export function toRealtimeReport(data: unknown): RealtimeReport | undefined {
  const event = parseEvent(data);
  if (!event?.type) return undefined;
  if (TRANSCRIPT.test(event.type)) return { transcript: event.transcript ?? '' };
  if (event.type !== 'response.done') return undefined;
  const { input_token_details: input, output_token_details: output } = event.response?.usage ?? {};
  return {
    tokens: {
      inputTextTokens: input?.text_tokens ?? 0,
      inputAudioTokens: input?.audio_tokens ?? 0,
      outputTextTokens: output?.text_tokens ?? 0,
      outputAudioTokens: output?.audio_tokens ?? 0,
    },
  };
}
