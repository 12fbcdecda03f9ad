/**
 * Tells whether an error only means that the user has closed a dialog of the phone's system. Plugins report this as a
 * failure, such as "Share canceled" or "Google Sign-In cancelled by user".
 */
export const isClosedByUser = (failure: unknown): boolean =>
  /cancell?ed|aborterror/i.test(failure instanceof Error ? `${failure.name} ${failure.message}` : String(failure));
