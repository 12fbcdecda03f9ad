import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { freeChatStore } from './freeChatStore';
import { getFreeUsage } from './visitorApi';

/** How many free questions a visitor has if the service doesn't tell the number. */
export const DEFAULT_QUESTION_LIMIT = 10;

/** Loads how many free questions the visitor has used, and how many there are. */
export async function loadFreeUsage(): Promise<void> {
  const { usageCount, maxUsage } = await getFreeUsage().catch((failure) => {
    console.warn('Error loading usage:', failure);
    return {} as Awaited<ReturnType<typeof getFreeUsage>>;
  });
  freeChatStore.setState({ usage: { count: usageCount ?? 0, max: maxUsage || DEFAULT_QUESTION_LIMIT } });
}

/**
 * Shows a toast that the visitor must sign up for more answers, but only if they have received all their free answers
 * since they opened the free chat. Called when the visitor closes the sign-up dialog.
 */
export function remindToRegister(): void {
  const { usage, answerCount } = freeChatStore.getState();
  if (usage && answerCount >= usage.max) toasts.errorToast(translate('free_chat:must_register'));
}
