// Separates the text of a prompt from the web addresses in it, such as the addresses of its pictures.
import { safeHref } from '~/foundation/format/safeHref';
import { findAddresses } from '~/messages/answer/webAddress';

interface GalleryPrompt {
  /** The addresses in the text, except unsafe ones. */
  links: string[];
  /** The text without the addresses. */
  description: string;
}

/** Returns the text of a prompt and the URLs in it separately. Leaves out unsafe URLs. */
export function parseGalleryPrompt(prompt = ''): GalleryPrompt {
  const found = findAddresses(prompt);
  const links = found.map(({ address }) => safeHref(address)).filter((link) => link !== undefined);
  const ends = [0, ...found.map(({ end }) => end)];
  const description = ends.map((end, place) => prompt.slice(end, found[place]?.start)).join('');
  return { links, description: description.trim() };
}
