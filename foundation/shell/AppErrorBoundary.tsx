import { Component, type ErrorInfo, type ReactNode } from 'react';
import { stripAddressSecrets } from './address/stripAddressSecrets';
import { reportException } from './analytics/analytics';

const ERROR_PAGE = '/500';
const LEAVE_DELAY_MS = 300;

/** Reports a crash, then opens the error page with a full page load, so that nothing of the crashed state remains. */
export function leaveAfterCrash(error: Error, componentStack?: string | null): void {
  reportException(error, {
    message: error.message,
    stack: error.stack,
    componentStack,
    timestamp: new Date().toISOString(),
    userAgent: navigator.userAgent,
    url: stripAddressSecrets(),
  });
  if (window.location.pathname.includes(ERROR_PAGE)) return;
  setTimeout(() => window.location.assign(ERROR_PAGE), LEAVE_DELAY_MS);
}

/** If a component inside it crashes, reports the crash and opens the error page. */
export class AppErrorBoundary extends Component<{ children: ReactNode }, { hasCrashed: boolean }> {
  override state = { hasCrashed: false };

  static getDerivedStateFromError() {
    return { hasCrashed: true };
  }

  override componentDidCatch(error: Error, { componentStack }: ErrorInfo) {
    leaveAfterCrash(error, componentStack);
  }

  override render() {
    return this.state.hasCrashed ? null : this.props.children;
  }
}
