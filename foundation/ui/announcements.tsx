// Announcements for screen readers. The live region is in the page from the start, because screen readers often ignore
// a region that appears together with its text.
import { VisuallyHidden } from '@mantine/core';
import { useEffect } from 'react';

/**
 * Removes an announcement after this time. It has been read out by then, and users who read the page must not find it.
 */
const ANNOUNCEMENT_MS = 10_000;
/** Within this time the same text is announced only once, for example when six models start to think side by side. */
const REPEAT_BLOCK_MS = 1000;

const look = {
  'data-announcements': true,
  // Keeps line breaks, because screen readers pause at them.
  style: { whiteSpace: 'pre' },
} as const;

/** The live region of the page. `announce` writes into it while no dialog with its own region is open. */
export const AnnouncementRegion = () => <VisuallyHidden {...look} role="status" aria-atomic="false" />;

/** The live region inside the topmost dialog. On a Mac, nothing outside of that dialog is announced. */
export const DialogAnnouncementRegion = () => <VisuallyHidden {...look} aria-live="polite" />;

let latest = { text: '', saidAt: 0 };

/** Makes screen readers read a text. A polite text waits for the current one to end, an assertive one interrupts it. */
export function announce(text: string, politeness: 'polite' | 'assertive' = 'polite'): void {
  // Some screen readers also announce changes in browser tabs that are in the background.
  if (text === '' || document.hidden) return;
  if (text === latest.text && performance.now() - latest.saidAt < REPEAT_BLOCK_MS) return;
  latest = { text, saidAt: performance.now() };
  // Waits a moment, because the click that causes the announcement may also close a dialog, and this removes the
  // dialog's live region.
  setTimeout(() => {
    const line = document.createElement('p');
    line.textContent = text;
    const region = [...document.querySelectorAll('[data-announcements]')].at(-1);
    region?.setAttribute('aria-live', politeness);
    region?.append(line);
    setTimeout(() => line.remove(), ANNOUNCEMENT_MS);
  });
}

/** Announces the text of a component that appears by itself, and each new text. */
export function useAnnouncement(text: string): void {
  useEffect(() => announce(text), [text]);
}
