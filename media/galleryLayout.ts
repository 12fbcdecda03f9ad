// Decides how many columns a gallery has.
import { isMobileUserAgent } from '~/foundation/config/platformInfo';

/** How many columns a grid of pictures can have, from which width, and how long the grid waits after a resize. */
export const GALLERY_LAYOUT = {
  COLUMNS: { UPPER_MID: 4, MID: 3, MIN: 2 },
  /** In pixels. If the content is wider than one of these values, the gallery has more columns. */
  BREAKPOINTS: { DESKTOP: 1200, TABLET: 300 },
  RESIZE_DEBOUNCE_MS: 150,
} as const;

/** Returns how many columns a grid of pictures has. Phones and tablets always get the smallest number. */
export function getGalleryColumnCount(contentWidth: number): number {
  const { COLUMNS, BREAKPOINTS } = GALLERY_LAYOUT;
  if (isMobileUserAgent()) return COLUMNS.MIN;
  if (contentWidth > BREAKPOINTS.DESKTOP) return COLUMNS.UPPER_MID;
  return contentWidth > BREAKPOINTS.TABLET ? COLUMNS.MID : COLUMNS.MIN;
}
