/** A sheet of the phone that its user closes fails like any other: "Share canceled", "Google Sign-In cancelled by user". */
export const isClosedByUser = (failure: unknown): boolean =>
  /cancell?ed|aborterror/i.test(failure instanceof Error ? `${failure.name} ${failure.message}` : String(failure));
