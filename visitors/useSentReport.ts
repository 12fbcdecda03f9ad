/*
 * Builds a callback that reports each visitor message as a 'Message Sent' event, passing the
 * page's UTM parameters to the analytics hook.
 */
import { useCallback } from 'react';
import { useAnalytics } from '~/foundation/shell/analytics';
import { useUrlVariant } from '~/foundation/shell/urlVariant';
import { useUtmParams } from '~/foundation/shell/utmParams';

interface SentMessage {
  type: 'answer' | 'image-generation';
  model: string;
}

/** Tells the product analytics what a visitor has tried. */
export function useSentReport() {
  const { isIframe } = useUrlVariant();
  const { trackAnalytics } = useAnalytics({ utmQuery: useUtmParams() });
  // `count` and `from` follow the spread, so a message can't override them. In a frame, `from` is
  // 'landing'.
  return useCallback(
    (message: SentMessage) =>
      trackAnalytics(null, 'Message Sent', { ...message, count: 'free', from: isIframe ? 'landing' : 'promo-web' }),
    [trackAnalytics, isIframe],
  );
}
