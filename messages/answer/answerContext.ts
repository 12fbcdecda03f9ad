// What the pieces of an answer know of the message that they belong to.
import { createContext } from 'react';

interface AnswerFacts {
  messageId?: number;
  isGrowing: boolean;
  isReadOnly: boolean;
  onRunHtml?: (html: string) => void;
}

export const AnswerFactsContext = createContext<AnswerFacts>({ isGrowing: false, isReadOnly: true });

/** The addresses that "[1]", "[2]" lead to. Without a list the answer's links are plain text. */
export const AnswerSourcesContext = createContext<string[] | null>(null);

/** Whether the lists of sources are open: one state for the whole answer. */
export const SourceListsContext = createContext({ isOpen: false, toggle: () => {} });
