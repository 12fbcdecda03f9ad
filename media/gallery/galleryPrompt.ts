// A description may begin or end with the addresses of the pictures that it speaks of.
import { safeHref } from '~/foundation/format/safeHref';
import { findAddresses } from '~/messages/answer/webAddress';

interface GalleryPrompt {
  /** Addresses within the text, as far as they lead somewhere safe. */
  links: string[];
  /** The words without them. */
  description: string;
}

export function parseGalleryPrompt(prompt = ''): GalleryPrompt {
  const found = findAddresses(prompt);
  const links = found.map(({ address }) => safeHref(address)).filter((link) => link !== undefined);
  const ends = [0, ...found.map(({ end }) => end)];
  const description = ends.map((end, place) => prompt.slice(end, found[place]?.start)).join('');
  return { links, description: description.trim() };
}
