// Short messages above the page. `toasts` serves stores and functions, `useToasts` components.
import { notifications } from '@mantine/notifications';
import type { ReactNode } from 'react';
import { CheckmarkIcon } from './icons/CheckmarkIcon';
import { ExclamationIcon } from './icons/ExclamationIcon';
import styles from './toasts.module.css';

/**
 * An edge alone means its middle: `top` becomes `top-center`.
 */
export type ToastPosition = 'top' | 'top-left' | 'top-right' | 'bottom' | 'bottom-left' | 'bottom-right';

/**
 * In milliseconds. Also ends a loading toast, since `loadingToast` passes no duration.
 */
const TOAST_DURATION = 3000;

// Below this width toasts in the middle and in the corner would cover each other.
const CORNER_QUERY = '(min-width: 70em)';

/**
 * In a wide window `top-right` stays `top-right`, in a narrow one it becomes `top-center`. The
 * width is read once, when the toast is shown, so a later resize doesn't change the position
 * passed on.
 */
function toKitPosition(position: ToastPosition) {
  const [edge, corner] = position.split('-') as ['top' | 'bottom', 'left' | 'right' | undefined];
  return `${edge}-${corner && window.matchMedia(CORNER_QUERY).matches ? corner : 'center'}` as const;
}

interface Toast {
  title: string;
  status: 'loading' | 'error' | 'success' | 'attention';
  position: ToastPosition;
  duration?: number;
  icon?: ReactNode;
}

/** Returns the toast's id; a message without text isn't shown and has the id "". */
function showToast({ title, status, position, duration = TOAST_DURATION, icon }: Toast): string {
  // Trimming is only for this check; the message keeps its spaces.
  if (!title.trim()) return '';
  // Screen readers read an `alert` at once, but let a `status` wait until they have finished
  // speaking.
  return notifications.show({
    message: title,
    position: toKitPosition(position),
    autoClose: duration,
    loading: status === 'loading',
    icon,
    role: status === 'error' || status === 'attention' ? 'alert' : 'status',
    'data-status': status,
    classNames: styles,
  });
}

/**
 * Errors and attention toasts stand at the top unless the caller names another place. The other
 * two kinds are fixed to the right corner.
 */
export const toasts = {
  loadingToast: (title: string) => showToast({ title, status: 'loading', position: 'top-right' }),
  errorToast: (title: string, position: ToastPosition = 'top') =>
    showToast({ title, status: 'error', position, icon: <ExclamationIcon size="16px" color="currentColor" /> }),
  // Without a `duration`, undefined is passed on and the default of `showToast` applies.
  successToast: (title: string, duration?: number) =>
    showToast({
      title,
      status: 'success',
      position: 'top-right',
      duration,
      icon: <CheckmarkIcon size="16px" color="currentColor" />,
    }),
  attentionToast: (title: string, position: ToastPosition = 'top') =>
    showToast({ title, status: 'attention', position, icon: <ExclamationIcon size="16px" color="currentColor" /> }),
};

export type ToastActions = typeof toasts;

/**
 * Returns the same object at every rendering, so effects and callbacks can list it as a dependency
 * without running again.
 */
export function useToasts(): ToastActions {
  return toasts;
}
