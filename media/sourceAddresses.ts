import { safeImageSource } from '~/foundation/format/safeHref';
import type { GalleryItem } from './types';

/** Returns the addresses of the pictures from which an item was made, in their order. */
export function sourceAddressesOf(item: GalleryItem): string[] {
  const sources = [
    item.originalUrl || item.originalFile?.uploadUrl,
    item.secondOriginalUrl || item.secondOriginalFile?.uploadUrl,
    item.thirdOriginalUrl || item.thirdOriginalFile?.uploadUrl,
    item.fourthOriginalUrl || item.fourthOriginalFile?.uploadUrl,
  ];
  return sources.map(safeImageSource).filter((address) => address !== undefined);
}
