// What a screen reader says by itself. The region stands in the page before any words do: one that comes together with
// them is often not heard.
import { VisuallyHidden } from '@mantine/core';

const REGION = 'announcements';
/** Long enough to be heard; later somebody who reads the page through shouldn't find it. */
const SAID_MS = 10_000;

export const AnnouncementRegion = () => <VisuallyHidden id={REGION} role="status" aria-atomic="false" />;

/** Says the text once, after whatever is being said. */
export function announce(text: string): void {
  const line = document.createElement('p');
  line.textContent = text;
  document.getElementById(REGION)?.append(line);
  setTimeout(() => line.remove(), SAID_MS);
}
