import { useCallback } from 'react';
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { useAnalytics } from '~/foundation/shell/analytics/analytics';

interface SentMessage {
  type: 'answer' | 'image-generation';
  model: string;
}

/**
 * Returns a function that tells the analytics that a visitor has sent a question or made a picture. The report doesn't
 * contain the visitor's text.
 */
export function useReportSentMessage() {
  const { isIframe } = useUrlVariant();
  const { trackAnalytics } = useAnalytics();
  return useCallback(
    (message: SentMessage) =>
      trackAnalytics(null, 'Message Sent', { ...message, count: 'free', from: isIframe ? 'landing' : 'promo-web' }),
    [trackAnalytics, isIframe],
  );
}
