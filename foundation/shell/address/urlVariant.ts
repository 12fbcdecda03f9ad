// Reads two switches from the page's address: the reduced page for frames of other sites, and the new design.
import { useState } from 'react';

/** What the address says about the page: whether it is in a frame, and whether it has the new look. */
export interface UrlVariant {
  isIframe: boolean;
  isNewVariant: boolean;
}

/** Reads the variant from the page's current address. */
export function readUrlVariant(): UrlVariant {
  const query = new URLSearchParams(window.location.search);
  return { isIframe: query.get('source') === 'iframe', isNewVariant: query.get('variant') === 'new' };
}

/**
 * Returns whether the page's URL asks for the reduced page in a frame, and whether it asks for the new design. Reads
 * the URL only once, when the component is mounted.
 */
export const useUrlVariant = (): UrlVariant => useState(readUrlVariant)[0];
