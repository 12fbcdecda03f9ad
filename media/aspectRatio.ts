// Aspect ratios as texts, such as "16:9".

const RATIO_NAMES = '1:1 16:9 9:16 4:3 3:4 3:2 2:3 5:4 4:5 21:9 9:21 16:10 10:16 5:7 7:5 6:7 7:6 3:5 5:3 2:1 1:2'.split(
  ' ',
);
const TOLERANCE = 0.02;

/** Returns width divided by height, or undefined if the text is no ratio, such as "auto" or "null". */
export function parseAspectRatio(text: string | undefined): number | undefined {
  const [width, height] = (text ?? '').split(':').map(Number);
  return width && height ? width / height : undefined;
}

const greatestDivisor = (a: number, b: number): number => (b === 0 ? a : greatestDivisor(b, a % b));

/** Returns a common ratio, such as "16:9", if one nearly fits the width and height, or else the exact ratio. */
export function approximateAspectRatio(width: number, height: number): string {
  let closest = TOLERANCE;
  let best: string | undefined;
  for (const name of RATIO_NAMES) {
    const distance = Math.abs(width / height - (parseAspectRatio(name) ?? 0));
    if (distance >= closest) continue;
    closest = distance;
    best = name;
  }
  const divisor = greatestDivisor(width, height);
  return best ?? `${Math.round(width / divisor)}:${Math.round(height / divisor)}`;
}
