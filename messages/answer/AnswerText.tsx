// Shows an answer, complete or still growing: headings, lists, tables, code, formulas and sources.
import { memo, useMemo, useState } from 'react';
import { createMarksLimiterForGrowingText } from '~/foundation/format/limitStackedMarks';
import type { ChatMessage } from '../types';
import { Block } from './AnswerBlocks';
import styles from './AnswerText.module.css';
import { AnswerFactsContext, AnswerSourcesContext, SourceListsContext } from './answerContext';
import { type AnswerSection, createAnswerParser } from './answerParser';
import { readSources } from './answerSources';
import { numberPrograms } from './code/programNumbers';
import { isSearchModel } from './searchModels';

export interface AnswerTextProps {
  message: ChatMessage;
  /** The answer is still growing. */
  isGrowing: boolean;
  /**
   * True if the service can't run Python code from the answer, for example in a shared chat. The user can still read
   * and copy the code.
   */
  isReadOnly?: boolean;
  /**
   * Called with the HTML code when the user wants to see the web page that the code describes. If this function is
   * missing, the code has no button for that.
   */
  onRunHtml?: (html: string) => void;
}

/** Shows the formatted text of an answer. */
export function AnswerText({ message, isGrowing, isReadOnly = false, onRunHtml }: AnswerTextProps) {
  const { messageId, chatModel } = message;
  // `guard` and `parseAnswer` remember the last text to save time. React may still call them at any moment and more
  // than once, because their results depend only on the present text.
  const [guard] = useState(createMarksLimiterForGrowingText);
  const [parseAnswer] = useState(createAnswerParser);
  const [areSourcesOpen, setAreSourcesOpen] = useState(false);

  // Everything that is drawn must use this text, because `guard` has limited the number of combining marks on a letter.
  const text = guard(message.text);
  const sections = parseAnswer(text);
  const hasLinks = isSearchModel(chatModel);
  const completeText = isGrowing ? '' : text;
  const sources = useMemo(() => (hasLinks ? readSources(completeText) : null), [hasLinks, completeText]);
  const programNumbers = useMemo(() => numberPrograms(completeText), [completeText]);
  const facts = useMemo(
    () => ({ messageId, isGrowing, isReadOnly, onRunHtml, programNumbers }),
    [messageId, isGrowing, isReadOnly, onRunHtml, programNumbers],
  );
  const sourceLists = useMemo(
    () => ({ isOpen: areSourcesOpen, toggle: () => setAreSourcesOpen((isOpen) => !isOpen) }),
    [areSourcesOpen],
  );

  return (
    <AnswerFactsContext value={facts}>
      <AnswerSourcesContext value={sources}>
        <SourceListsContext value={sourceLists}>
          <div className={styles.answer}>
            {sections.map((section, place) => (
              <Section key={section[0]?.start} blocks={section} isOpen={isGrowing && place === sections.length - 1} />
            ))}
          </div>
        </SourceListsContext>
      </AnswerSourcesContext>
    </AnswerFactsContext>
  );
}

/** A group of blocks whose layout the browser can skip while they are off the screen. */
const Section = memo(function Section({ blocks, isOpen }: { blocks: AnswerSection; isOpen: boolean }) {
  return (
    <div className={styles.section} style={{ containIntrinsicBlockSize: `auto ${estimateHeight(blocks)}px` }}>
      {blocks.map((block, place) => (
        <Block key={block.start} block={block} isOpen={isOpen && place === blocks.length - 1} />
      ))}
    </div>
  );
});

/** Estimates the height of a section, which the scroll bar needs until the section has been on the screen. */
function estimateHeight(blocks: AnswerSection): number {
  const lines = blocks.reduce((sum, { text }) => sum + text.length / 80 + text.split('\n').length * 0.6 + 0.8, 0);
  return Math.round(lines * 24);
}
