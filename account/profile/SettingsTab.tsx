/**
 * Renders nothing: without any props, the component returns null.
 */
export const SettingsTab = (): null => null;
