/**
 * Renders nothing: the component returns null and accepts no props.
 */
export const ReferralTab = (): null => null;
