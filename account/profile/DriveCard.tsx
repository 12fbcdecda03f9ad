/**
 * Renders nothing: a component without props that returns null.
 */
export const DriveCard = (): null => null;
