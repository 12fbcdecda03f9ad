// What a screen reader says by itself. The region stands in the page before any words do: one that comes together with
// them is often not heard.
import { VisuallyHidden } from '@mantine/core';
import { useEffect } from 'react';

/** Long enough to be heard; later somebody who reads the page through shouldn't find it. */
const SAID_MS = 10_000;
/** Six models that begin to think side by side say so once. */
const AT_ONCE_MS = 1000;

const look = {
  'data-announcements': true,
  // Lines stay lines: a pause is heard between them.
  style: { whiteSpace: 'pre' },
} as const;

export const AnnouncementRegion = () => <VisuallyHidden {...look} role="status" aria-atomic="false" />;

/** For the dialog on top: on a Mac nothing outside of it is said. */
export const DialogAnnouncementRegion = () => <VisuallyHidden {...look} aria-live="polite" />;

let latest = { text: '', saidAt: 0 };

/** Says the text once, after whatever is being said; an assertive one interrupts that. */
export function announce(text: string, politeness: 'polite' | 'assertive' = 'polite'): void {
  // Some screen readers also read out what happens in tabs that nobody looks at.
  if (text === '' || document.hidden) return;
  if (text === latest.text && performance.now() - latest.saidAt < AT_ONCE_MS) return;
  latest = { text, saidAt: performance.now() };
  // A dialog that closes with the press takes its region along.
  setTimeout(() => {
    const line = document.createElement('p');
    line.textContent = text;
    const region = [...document.querySelectorAll('[data-announcements]')].at(-1);
    region?.setAttribute('aria-live', politeness);
    region?.append(line);
    setTimeout(() => line.remove(), SAID_MS);
  });
}

/** For what comes into the page by itself: says its text, too. */
export function useAnnouncement(text: string): void {
  useEffect(() => announce(text), [text]);
}
