import { appConfig } from '~/foundation/config/appConfig';
import { currentLanguage } from '~/foundation/shell/language';
import type { RealtimeVoice } from '../voiceApi';

/** The names and emojis of the voices that a model can have in a realtime call. */
export const voiceOptions: Record<RealtimeVoice, { label: string; emoji: string }> = {
  alloy: { label: 'Alloy', emoji: '\u{1F469}\u{1F3FB}\u{200D}\u{1F9B0}' },
  ash: { label: 'Ash', emoji: '\u{1F468}\u{1F3FB}' },
  ballad: { label: 'Ballad', emoji: '\u{1F9D1}\u{1F3FB}\u{200D}\u{1F9B1}' },
  coral: { label: 'Coral', emoji: '\u{1F469}\u{1F3FB}\u{200D}\u{1F9B1}' },
  echo: { label: 'Echo', emoji: '\u{1F9D4}\u{1F3FD}\u{200D}\u{2642}\u{FE0F}' },
  sage: { label: 'Sage', emoji: '\u{1F471}\u{1F3FB}\u{200D}\u{2640}\u{FE0F}' },
  shimmer: { label: 'Shimmer', emoji: '\u{1F469}\u{1F3FD}' },
  verse: { label: 'Verse', emoji: '\u{1F9D4}\u{1F3FB}\u{200D}\u{2642}\u{FE0F}' },
};

/** Returns the address of a spoken sample of this voice. */
export function voiceSampleAddressOf(voice: RealtimeVoice): string {
  const language = currentLanguage() === 'ru' ? '' : '_en';
  return `${appConfig.STORAGE_URL}/tavrin/common/sound/${voice}${language}.mp3`;
}
