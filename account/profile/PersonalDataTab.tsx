/**
 * Renders nothing, because the component returns null without reading any props.
 */
export const PersonalDataTab = (): null => null;
