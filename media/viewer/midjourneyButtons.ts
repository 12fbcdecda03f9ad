// The buttons for a Midjourney picture: their order, and their widths on a grid of four columns.
import { ANIMATE_PHOTO_BUTTON, EDIT_PHOTO_BUTTON, REPEAT_BUTTON } from '../mediaButtons';

/** The service's name for the button that makes a Midjourney picture once more. */
export const REROLL_BUTTON = '🔄';

/** Other parts of the dialog contain these buttons. */
const SHOWN_ELSEWHERE = new Set(['', EDIT_PHOTO_BUTTON, ANIMATE_PHOTO_BUTTON, REROLL_BUTTON, REPEAT_BUTTON]);
const ARROWS = ['⬅️', '➡️', '⬆️', '⬇️'];

const isArrow = (button: string) => ARROWS.some((arrow) => button.includes(arrow));

function groupOf(button: string): number {
  if (button.startsWith('U')) return 1;
  if (button.startsWith('V')) return 2;
  if (button.includes('Vary')) return 3;
  if (button.includes('Zoom')) return 4;
  return isArrow(button) ? 5 : 6;
}

/** Returns the buttons that the dialog shows below the picture, in their order. */
export const midjourneyButtons = (buttons: readonly string[] = []): string[] =>
  buttons.filter((button) => !SHOWN_ELSEWHERE.has(button)).sort((one, other) => groupOf(one) - groupOf(other));

/** Returns how many of the four columns a button fills. */
export function columnSpanOf(button: string): 1 | 2 | 4 {
  if (/^[UV]/.test(button) && button.length <= 3) return 1;
  if (button.includes('Vary')) return 4;
  if (button.includes('Zoom')) return 2;
  return isArrow(button) ? 1 : 4;
}

/** Tells whether the item is a sheet of four pictures. The user must choose one of the four before they can use it. */
export const hasUpscaleButtons = (buttons: readonly string[]): boolean =>
  buttons.some((button) => button.startsWith('U'));
