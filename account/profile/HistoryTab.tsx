/**
 * Renders nothing: the component has no props and returns null.
 */
export const HistoryTab = (): null => null;
