// A description may begin or end with the addresses of the pictures that it speaks of.
import { safeHref } from '~/foundation/format/safeHref';

export interface GalleryPrompt {
  /** Addresses within the text, as far as they lead somewhere safe. */
  links: string[];
  /** The words without them. */
  description: string;
}

const LINK = /https?:\/\/[^\s/$.?#]\S*/g;

export function parseGalleryPrompt(prompt = ''): GalleryPrompt {
  const links = (prompt.match(LINK) ?? []).map(safeHref).filter((link) => link !== undefined);
  return { links, description: prompt.replace(LINK, '').trim() };
}
