// Parses an answer while it grows. Blocks that can't change any more stay the same objects and aren't parsed again. The
// blocks are grouped in sections, so that new text changes few elements, however long the answer is.
import { findPossibleCodeStart } from './code/codeBlocks';
import { type AnswerBlock, findPossibleFormulaStart, parseBlocks } from './markdownBlocks';

/** Neighbouring blocks of an answer, which are drawn together. */
export type AnswerSection = AnswerBlock[];

const SECTION_SIZE = 12;
/**
 * How many blocks at the end of a growing answer can still change. The last block may end with an incomplete line, and
 * where the block before it ends depends on the last block.
 */
const UNDECIDED_BLOCKS = 2;

/** Returns a parser. It remembers the last text to save time, but its result depends only on the present text. */
export function createAnswerParser(): (text: string) => AnswerSection[] {
  let cutText = '';
  let blocks: AnswerBlock[] = [];
  let sections: AnswerSection[] = [];

  return (text) => {
    if (text === cutText) return sections;
    const decided = text.startsWith(cutText) ? countDecided(blocks, cutText) : 0;
    const undecided = blocks.slice(decided);
    const start = decided > 0 ? undecided[0] : undefined;
    const recut = parseBlocks(text, {
      start: start?.start,
      codeMarks: start?.codeMarks,
      previous: blocks[decided - 1],
    }).map((block, place) => (isSame(block, undecided[place]) ? (undecided[place] as AnswerBlock) : block));

    const change = recut.findIndex((block, place) => block !== undecided[place]);
    blocks = [...blocks.slice(0, decided), ...recut];
    cutText = text;
    sections = updateSections(sections, blocks, decided + (change === -1 ? recut.length : change));
    return sections;
  };
}

function countDecided(blocks: AnswerBlock[], text: string): number {
  const place = Math.min(findPossibleFormulaStart(text), findPossibleCodeStart(text));
  const undecided = blocks.findLastIndex(({ start }) => start <= place);
  return Math.max(0, Math.min(undecided, blocks.length - UNDECIDED_BLOCKS));
}

function updateSections(sections: AnswerSection[], blocks: AnswerBlock[], firstChange: number): AnswerSection[] {
  const kept = sections.slice(0, Math.floor(firstChange / SECTION_SIZE));
  for (let start = kept.length * SECTION_SIZE; start < blocks.length; start += SECTION_SIZE) {
    kept.push(blocks.slice(start, start + SECTION_SIZE));
  }
  return kept;
}

function isSame(block: AnswerBlock, other: AnswerBlock | undefined): boolean {
  if (other?.kind !== block.kind || other.start !== block.start || other.text !== block.text) return false;
  if (other.codeMarks !== block.codeMarks) return false;
  if (block.kind === 'heading' && other.kind === 'heading') return block.level === other.level;
  if (block.kind === 'code' && other.kind === 'code') return block.lang === other.lang && block.isOpen === other.isOpen;
  if (block.kind !== 'paragraph' || other.kind !== 'paragraph') return true;
  return block.sources.join('\n') === other.sources.join('\n');
}
