/**
 * Renders nothing, since the component returns null and takes no props.
 */
export const BusinessMembers = (): null => null;
