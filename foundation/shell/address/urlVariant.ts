// Two switches in the page's address: the reduced form inside another page's frame, and the new look.
import { useState } from 'react';

export interface UrlVariant {
  isIframe: boolean;
  isNewVariant: boolean;
}

export function readUrlVariant(): UrlVariant {
  const query = new URLSearchParams(window.location.search);
  return { isIframe: query.get('source') === 'iframe', isNewVariant: query.get('variant') === 'new' };
}

/** Read once: a component keeps the variant with which it was mounted. */
export const useUrlVariant = (): UrlVariant => useState(readUrlVariant)[0];
