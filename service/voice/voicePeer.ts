// The service's side of a realtime call. The service greets the user, notices when the user has stopped speaking, and
// answers with a sound like speech.
import type { RTCDataChannel } from 'werift';
import { createSpeechLikeSound } from './speechLikeSound';

const FRAME_MS = 20;
const FRAME_SAMPLES = 160;
/** The number that stands for PCMU, the sound format of telephones, in a call. All browsers support this format. */
const TELEPHONE_SOUND = 0;

/** The service answers after the user has spoken for `SPOKEN` frames, and then been silent for `FINISHED` frames. */
const SPOKEN = 12;
const FINISHED = 35;

/** Encodes a sample in the telephone's format: a sign, an exponent and a mantissa, with all bits inverted. */
function toTelephone(sample: number): number {
  const size = Math.min(Math.abs(sample), 32_635) + 132;
  const exponent = Math.floor(Math.log2(size)) - 7;
  const mantissa = (size >> (exponent + 3)) & 15;
  return ~((sample < 0 ? 128 : 0) | (exponent << 4) | mantissa) & 255;
}

const isLoud = (frame: Buffer) => frame.some((byte) => ((~byte >> 4) & 7) >= 5);

/** What the service says in a call, and the pitch of its voice. */
export interface CallScript {
  greeting: string;
  answer: string;
  /** The pitch of the voice in hertz. */
  pitch: number;
}

/**
 * Accepts a call. Resolves with the WebRTC answer to the browser's offer. The call ends when the browser disconnects.
 */
export async function answerCall(offer: string, { greeting, answer, pitch }: CallScript): Promise<string> {
  const { MediaStreamTrack, RTCPeerConnection, RTCRtpCodecParameters, RtpHeader, RtpPacket } = await import('werift');
  const connection = new RTCPeerConnection({
    iceServers: [],
    iceAdditionalHostAddresses: ['127.0.0.1'],
    codecs: {
      audio: [
        new RTCRtpCodecParameters({
          mimeType: 'audio/PCMU',
          clockRate: 8000,
          channels: 1,
          payloadType: TELEPHONE_SOUND,
        }),
      ],
    },
  });
  const voice = new MediaStreamTrack({ kind: 'audio' });
  connection.addTrack(voice);

  let frames: Buffer[] = [];
  let events: RTCDataChannel | undefined;
  let sequenceNumber = 0;

  function say(text: string) {
    const sound = Buffer.from(createSpeechLikeSound(text, pitch).map(toTelephone));
    frames = Array.from({ length: Math.ceil(sound.length / FRAME_SAMPLES) }, (_, index) =>
      sound.subarray(index * FRAME_SAMPLES, (index + 1) * FRAME_SAMPLES),
    );
    const send = (event: object) => events?.send(JSON.stringify(event));
    send({ type: 'response.output_audio_transcript.done', transcript: text });
    send({
      type: 'response.done',
      response: {
        usage: {
          input_token_details: { text_tokens: 40, audio_tokens: 60 },
          output_token_details: { text_tokens: Math.ceil(text.length / 4), audio_tokens: frames.length },
        },
      },
    });
  }

  const silence = Buffer.alloc(FRAME_SAMPLES, toTelephone(0));
  function speak() {
    sequenceNumber = (sequenceNumber + 1) % 65_536;
    const header = new RtpHeader({
      payloadType: TELEPHONE_SOUND,
      sequenceNumber,
      timestamp: (sequenceNumber * FRAME_SAMPLES) >>> 0,
    });
    voice.writeRtp(new RtpPacket(header, frames.shift() ?? silence));
  }

  let loud = 0;
  let quiet = 0;
  function listen(frame: Buffer) {
    if (frames.length > 0) return;
    if (isLoud(frame)) {
      loud += 1;
      quiet = 0;
    } else quiet += 1;
    if (loud < SPOKEN || quiet < FINISHED) return;
    loud = 0;
    say(answer);
  }

  connection.onTrack.subscribe((track) => track.onReceiveRtp.subscribe(({ payload }) => listen(payload)));
  connection.onDataChannel.subscribe((channel) => {
    events = channel;
    say(greeting);
  });
  // The interval that sends the service's sound. It only starts when the call is connected.
  let speaking: NodeJS.Timeout | undefined;
  connection.connectionStateChange.subscribe((state) => {
    if (state === 'connected') speaking ??= setInterval(speak, FRAME_MS);
    if (state !== 'closed' && state !== 'failed' && state !== 'disconnected') return;
    clearInterval(speaking);
    if (state !== 'closed') connection.close();
  });

  await connection.setRemoteDescription({ type: 'offer', sdp: offer });
  await connection.setLocalDescription(await connection.createAnswer());
  return connection.localDescription?.sdp ?? '';
}
