// Keeps the keyboard's place among the messages, whose buttons give way to others and go with them.
import { type FocusEvent, type MouseEvent, type RefObject, useLayoutEffect, useRef } from 'react';
import { focusComposer } from './composer/composerDraft';

const MESSAGE = '[data-message-id]';

/**
 * What had the focus may be gone with the press: then it goes on to what the message offers now, and after the message
 * to its chat's composer. A mouse doesn't need it.
 */
export function useRestoreMessageFocus(list: RefObject<HTMLElement | null>, composerKey?: string) {
  const place = useRef<{ element: HTMLElement; messageId?: string }>(undefined);

  useLayoutEffect(() => {
    const { element, messageId } = place.current ?? {};
    if (!element || document.activeElement !== document.body) return;
    if (element.isConnected) return element.focus({ preventScroll: true });
    const messages = [...(list.current?.querySelectorAll<HTMLElement>(MESSAGE) ?? [])];
    const message = messages.find(({ dataset }) => dataset.messageId === messageId);
    const next = message?.querySelector<HTMLElement>('[data-message-actions] button');
    if (next) next.focus({ preventScroll: true });
    else focusComposer(composerKey);
  });

  return {
    onFocus({ target }: FocusEvent<HTMLElement>) {
      // What stands under the messages belongs to none.
      place.current = { element: target, messageId: target.closest<HTMLElement>(MESSAGE)?.dataset.messageId };
    },
    /** Keys and screen readers press without a count. */
    onClick({ target, detail }: MouseEvent) {
      if (detail > 0 && !(target as Element).matches('textarea')) place.current = undefined;
    },
    /** Not heard when the element goes. One that can't be pressed for a while comes back. */
    onBlur({ target }: FocusEvent<HTMLElement>) {
      if (!target.matches(':disabled')) place.current = undefined;
    },
  };
}
