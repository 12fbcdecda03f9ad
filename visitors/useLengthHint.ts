import { useIsNarrow } from '~/foundation/ui/screen';
import type { CostHint } from '~/messages/chatViewProps';

const lengthOnly: CostHint = { isLoading: false, isShown: false, requestCost: () => {}, onHide: () => {} };

/**
 * Returns the hint below the composer, if there is room for it. The hint shows only the length of the text, because
 * visitors pay nothing.
 */
export const useLengthHint = (): CostHint | undefined => (useIsNarrow() ? undefined : lengthOnly);
