// A spoken conversation with a model over WebRTC. The model's events arrive on the same connection, and the client
// reports some of them to the service. Each call has one signal, which closes everything that the call has opened,
// however it ends.

import { create } from 'zustand';
import type { TextKey } from '~/foundation/format/translate';
import { errorMessageOf, HttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { refetchUser } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { onAbort, openMicrophone } from '../microphone';
import { stopReading } from '../readAloud';
import { type CallSettings, completeRealtimeSession, connectRealtimeSession, createRealtimeSession } from '../voiceApi';
import { toRealtimeReport } from './callEvents';

interface RealtimeCall {
  phase: 'idle' | 'starting' | 'connected';
  isMicrophoneOn: boolean;
  /** The voice of the model. */
  voice: MediaStream | null;
  /** Why the user's plan has no calls. Shown until the dialog closes. */
  planRefusal: string | null;
  /** The requests that are left of the plan, without the bought ones. Null before the first report. */
  requestsLeft: number | null;
}

const NO_CALL = { phase: 'idle', isMicrophoneOn: false, voice: null } as const;

/** The state of the realtime call, which the call's dialog shows. */
export const realtimeCallStore = create<RealtimeCall>(() => ({ ...NO_CALL, planRefusal: null, requestsLeft: null }));

const { setState } = realtimeCallStore;

let call = new AbortController();
let microphone: MediaStreamTrack | undefined;

function endCall(): void {
  call.abort();
  microphone = undefined;
  setState(NO_CALL);
}

/** Switches the user's microphone off or on during a call. */
export function toggleMicrophone(): void {
  if (!microphone) {
    toasts.errorToast(translate('chat:error_activated_realtime_assistant'));
    return;
  }
  microphone.enabled = !microphone.enabled;
  setState({ isMicrophoneOn: microphone.enabled });
}

/**
 * Starts a call. When the promise resolves, the call may still be connecting, or may have failed. The user can speak
 * once `phase` is "connected".
 */
export async function startCall(settings: CallSettings): Promise<void> {
  endCall();
  stopReading();
  call = new AbortController();
  const { signal } = call;
  setState({ phase: 'starting' });
  try {
    await connect(settings, signal);
  } catch (failure) {
    endFailedCall(signal, failure);
  }
}

class CallError extends Error {
  constructor(readonly reason: TextKey) {
    super(reason);
  }
}

/** Ends a call after a failure, and shows the reason. Does nothing if the user has already ended the call. */
function endFailedCall(signal: AbortSignal, failure: unknown): void {
  if (signal.aborted) return;
  endCall();
  if (failure instanceof HttpError && failure.statusCode === 403) {
    setState({ planRefusal: errorMessageOf(failure) ?? '' });
  }
  if (failure instanceof CallError) toasts.errorToast(translate(failure.reason));
  else toastFailure(failure);
}

async function connect(settings: CallSettings, signal: AbortSignal): Promise<void> {
  const session = await createRealtimeSession(settings, signal);
  signal.throwIfAborted();

  const connection = new RTCPeerConnection();
  onAbort(signal, () => connection.close());
  connection.addEventListener('track', ({ streams: [voice = null] }) => !signal.aborted && setState({ voice }));

  const microphoneError = new CallError('chat:check_microphone_settings');
  const stream = await openMicrophone(signal, () => endFailedCall(signal, microphoneError)).catch(() => {
    throw microphoneError;
  });
  [microphone] = stream.getAudioTracks();
  if (microphone) connection.addTrack(microphone, stream);
  setState({ isMicrophoneOn: true });

  const channel = connection.createDataChannel('oai-events');
  addCallListeners(connection, channel, session.sessionId, signal);

  const offer = await connection.createOffer();
  if (!offer.sdp) throw new CallError('chat:error_sdp');
  await connection.setLocalDescription(offer);
  const sdp = await connectRealtimeSession(session, offer.sdp, signal);
  signal.throwIfAborted();
  await connection.setRemoteDescription({ type: 'answer', sdp });
}

function addCallListeners(
  connection: RTCPeerConnection,
  channel: RTCDataChannel,
  sessionId: string,
  signal: AbortSignal,
) {
  const end = () => endFailedCall(signal, new CallError('common:unknown_error_repeat'));
  channel.addEventListener('open', () => {
    if (signal.aborted) return;
    setState({ phase: 'connected' });
    toasts.successToast(translate('chat:assistant_ready'));
  });
  // The model has ended the call, or the connection is lost.
  channel.addEventListener('close', end);
  connection.addEventListener('connectionstatechange', () => connection.connectionState === 'failed' && end());
  // Events that arrive after the end of a call are reported for that call's session, even if the next call has begun.
  channel.addEventListener('message', ({ data }) => report(sessionId, data));
}

let reportsSent = 0;
let latestConfirmedReportNumber = 0;

async function report(sessionId: string, event: unknown): Promise<void> {
  const content = toRealtimeReport(event);
  if (!content) return;
  const place = ++reportsSent;
  try {
    const requestsLeft = await completeRealtimeSession(sessionId, content);
    // Responses may arrive in a different order than their requests. If the response to a later report has already
    // arrived, `requestsLeft` from this response is out of date.
    if (place < latestConfirmedReportNumber) return;
    latestConfirmedReportNumber = place;
    setState({ requestsLeft });
  } catch (failure) {
    toastFailure(failure);
  } finally {
    // The service charges for tokens, even if its response is lost, and may take bought requests. Only the account
    // contains how many of them are left.
    if ('tokens' in content) refetchUser();
  }
}

/** Ends the call and clears its state. Called when the dialog closes. */
export function closeCall(): void {
  endCall();
  setState({ planRefusal: null, requestsLeft: null });
}
