// Shows short messages over the page. `useToasts` returns the same functions as `toasts`.

import { create } from 'zustand';
import type { TextKey } from '~/foundation/format/translate';
import { failureText } from '~/foundation/shell/failureText';

type ToastPosition = 'top' | 'top-left' | 'top-right' | 'bottom' | 'bottom-left' | 'bottom-right';

/** A short message at the edge of the window. */
export interface Toast {
  id: string;
  title: string;
  status: 'loading' | 'error' | 'success' | 'attention';
  position: ToastPosition;
  duration: number;
}

const TOAST_DURATION = 3000;

/** The toasts on the screen. */
export const toastStore = create<{ shown: Toast[] }>(() => ({ shown: [] }));

/**
 * Shows a toast and returns its id. If the same toast is still there, only its time starts again. A message without
 * text isn't shown, and the id is "".
 */
function showToast({ duration = TOAST_DURATION, ...toast }: Omit<Toast, 'id' | 'duration'> & { duration?: number }) {
  if (!toast.title.trim()) return '';
  const id = [toast.status, toast.position, toast.title].join();
  const next = { ...toast, duration, id };
  toastStore.setState(({ shown }) => ({
    shown: shown.some((other) => other.id === id)
      ? shown.map((other) => (other.id === id ? next : other))
      : [...shown, next],
  }));
  return id;
}

export const closeToast = (id: string): void =>
  toastStore.setState(({ shown }) => ({ shown: shown.filter((toast) => toast.id !== id) }));

/** Functions that each show one kind of toast. They return the toast's id, for `closeToast`. */
export const toasts = {
  loadingToast: (title: string, duration?: number) =>
    showToast({ title, status: 'loading', position: 'top-right', duration }),
  errorToast: (title: string, position: ToastPosition = 'top') => showToast({ title, status: 'error', position }),
  successToast: (title: string, duration?: number) =>
    showToast({ title, status: 'success', position: 'top-right', duration }),
  attentionToast: (title: string, position: ToastPosition = 'top') =>
    showToast({ title, status: 'attention', position }),
};

export type ToastActions = typeof toasts;

export const useToasts = (): ToastActions => toasts;

/** Shows why a request has failed. Uses the service's own message if there is one. */
export const toastFailure = (failure: unknown, fallback?: TextKey): string =>
  toasts.errorToast(failureText(failure, fallback));
