import { createContext } from 'react';

/**
 * True while messages can't be edited or deleted, because an answer is awaited or messages are being deleted. A context,
 * because only the buttons may be drawn again when this changes, not the messages.
 */
export const ChangesBlockedContext = createContext(false);
