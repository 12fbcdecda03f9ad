// Short messages above the page. `toasts` serves stores and functions, `useToasts` components.

import { create } from 'zustand';
import type { TextKey } from '~/foundation/format/translate';
import { failureText } from '~/foundation/shell/failureText';

type ToastPosition = 'top' | 'top-left' | 'top-right' | 'bottom' | 'bottom-left' | 'bottom-right';

export interface Toast {
  id: string;
  title: string;
  status: 'loading' | 'error' | 'success' | 'attention';
  position: ToastPosition;
  duration: number;
}

const TOAST_DURATION = 3000;

export const toastStore = create<{ shown: Toast[] }>(() => ({ shown: [] }));

/**
 * Returns the toast's id; a message without text isn't shown and has the id "". One that still stands there only has its
 * time begin anew.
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

export const toasts = {
  loadingToast: (title: string) => showToast({ title, status: 'loading', position: 'top-right' }),
  errorToast: (title: string, position: ToastPosition = 'top') => showToast({ title, status: 'error', position }),
  successToast: (title: string, duration?: number) =>
    showToast({ title, status: 'success', position: 'top-right', duration }),
  attentionToast: (title: string, position: ToastPosition = 'top') =>
    showToast({ title, status: 'attention', position }),
};

export type ToastActions = typeof toasts;

export const useToasts = (): ToastActions => toasts;

/** Tells the user why a service call failed: in the service's own words where it has any. */
export const toastFailure = (failure: unknown, fallback?: TextKey): string =>
  toasts.errorToast(failureText(failure, fallback));
