// Keeps the keyboard focus among the messages when the focused button disappears, or is disabled for a moment.
import { type FocusEvent, type MouseEvent, type RefObject, useLayoutEffect, useRef } from 'react';
import { focusComposer } from './composer/composerDraft';

const MESSAGE = '[data-message-id]';

/**
 * Restores the keyboard focus after the focused button has lost it. A button that was only disabled for a moment gets
 * the focus back. If the button has disappeared, the message's first remaining button gets the focus, or the chat's
 * composer if the message is gone, too. Mouse users don't need this.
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
      // An element below the messages belongs to no message, so it has no `messageId`.
      place.current = { element: target, messageId: target.closest<HTMLElement>(MESSAGE)?.dataset.messageId };
    },
    /** Forgets the button after a mouse click. A click by a key or a screen reader has `detail` 0. */
    onClick({ target, detail }: MouseEvent) {
      if (detail > 0 && !(target as Element).matches('textarea')) place.current = undefined;
    },
    /**
     * Forgets the element when the user moves the focus. The browser doesn't call this when the focused element is
     * removed. A disabled element stays remembered, because it may be enabled again.
     */
    onBlur({ target }: FocusEvent<HTMLElement>) {
      if (!target.matches(':disabled')) place.current = undefined;
    },
  };
}
