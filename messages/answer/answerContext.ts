// What the parts of an answer need to know about their message.
import { createContext } from 'react';

interface AnswerFacts {
  messageId?: number;
  isGrowing: boolean;
  isReadOnly: boolean;
  onRunHtml?: (html: string) => void;
}

/** What a code block needs to know about its message. */
export const AnswerFactsContext = createContext<AnswerFacts>({ isGrowing: false, isReadOnly: true });

/**
 * The addresses to which "[1]" and "[2]" lead. Null if the answer's model doesn't search the web. Then all links in the
 * answer are shown as plain text.
 */
export const AnswerSourcesContext = createContext<string[] | null>(null);

/** Whether the lists of sources are open. All lists of an answer open and close together. */
export const SourceListsContext = createContext({ isOpen: false, toggle: () => {} });
