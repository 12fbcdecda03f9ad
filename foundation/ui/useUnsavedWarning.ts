import { useWindowEvent } from '@mantine/hooks';

/** The browser asks whoever reloads or leaves the page while something is unsaved: a form doesn't outlast its page. */
export function useUnsavedWarning(isUnsaved: boolean): void {
  useWindowEvent('beforeunload', (event) => {
    // A page that has become somebody else's is hidden, and has to go.
    if (!isUnsaved || document.documentElement.hidden) return;
    event.preventDefault();
    // Chrome and Edge before 119 ask only for this.
    event.returnValue = true;
  });
}
