import { useWindowEvent } from '@mantine/hooks';

/** A listener for `beforeunload`. Makes the browser ask before the user closes or reloads the page. */
export function askBeforeUnload(event: BeforeUnloadEvent): void {
  // `reloadPage` hides the page when its user has signed out or changed. Nothing may stop that reload.
  if (document.documentElement.hidden) return;
  event.preventDefault();
  // Chrome and Edge before version 119 only ask if this value is set.
  event.returnValue = true;
}

/** Makes the browser ask before the user closes or reloads the page, because an unsaved form would be lost. */
export function useUnsavedWarning(isUnsaved: boolean): void {
  useWindowEvent('beforeunload', (event) => isUnsaved && askBeforeUnload(event));
}
