/**
 * Renders nothing: the component takes no props and returns null.
 */
export const AssistantTab = (): null => null;
