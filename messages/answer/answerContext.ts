// What the parts of an answer need to know about their message.
import { createContext } from 'react';

interface AnswerFacts {
  messageId?: number;
  isGrowing: boolean;
  isReadOnly: boolean;
  /** The Python programs that the service can run. Empty while the answer grows. See `numberPrograms`. */
  programNumbers: ReadonlyMap<number, number>;
  onRunHtml?: (html: string) => void;
}

/** What a code block needs to know about its message. */
export const AnswerFactsContext = createContext<AnswerFacts>({
  isGrowing: false,
  isReadOnly: true,
  programNumbers: new Map(),
});

/**
 * The URLs to which "[1]" and "[2]" in an answer lead. Only answers of AI models that search the web have links that
 * the user can click. For all other answers, the value is null.
 */
export const AnswerSourcesContext = createContext<string[] | null>(null);

/** Whether the lists of sources are open. All lists of an answer open and close together. */
export const SourceListsContext = createContext({ isOpen: false, toggle: () => {} });
