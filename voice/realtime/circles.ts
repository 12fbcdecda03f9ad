import type { ColorMode } from '~/foundation/ui/colors/colorMode';

/** The circle that `VoiceVisualizer` draws during a realtime call, and before it. */
export interface Circle {
  radius: number;
  color: string;
}

type Rgb = readonly [red: number, green: number, blue: number];

/** The circle changes between these two colours while it pulses. */
const BREATHING: Record<ColorMode, readonly [Rgb, Rgb]> = {
  light: [
    [50, 50, 50],
    [190, 190, 190],
  ],
  dark: [
    [36, 39, 44],
    [90, 95, 100],
  ],
};

/** Returns the circle that pulses slowly while there is no call. */
export function breathingCircle(seconds: number, mode: ColorMode): Circle {
  const breath = (Math.sin(2 * seconds) + 1) / 2;
  const [from, to] = BREATHING[mode];
  const color = from.map((start, channel) => Math.round(start + ((to[channel] ?? 0) - start) * breath));
  return { radius: 45 + 15 * breath, color: `rgb(${color.join(', ')})` };
}

/**
 * Returns a circle that grows with the loudness of the model's voice. Each bin is the loudness of some frequencies,
 * from 0 to 255.
 */
export function speakingCircle(bins: Uint8Array): Circle {
  const level = bins.reduce((sum, bin) => sum + bin, 0) / bins.length / 255;
  return { radius: 30 + 70 * level, color: '#3182ce' };
}
