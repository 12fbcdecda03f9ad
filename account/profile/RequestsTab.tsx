/**
 * Renders nothing, as the component takes no props and returns null.
 */
export const RequestsTab = (): null => null;
