// During a realtime call, the AI model sends events. This file finds in them what our service needs to know: what the
// model has said, and how many tokens were used.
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

/** Matches the event that contains what the model has said. Older models leave out "output_". */
const TRANSCRIPT = /^response\.(output_)?audio_transcript\.done$/;

/** Returns what the service needs to know about one of the model's events, or undefined if it needs nothing. */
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
