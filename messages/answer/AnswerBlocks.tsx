import { memo, use, useMemo } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { isForeignText, textDirection } from '~/foundation/shell/textDirection';
import styles from './AnswerText.module.css';
import { AnswerSourcesContext, SourceListsContext } from './answerContext';
import { CodeBlock } from './code/CodeBlock';
import { countCodeMarks } from './code/programNumbers';
import { AnswerLink, InlineText } from './InlineText';
import { type AnswerBlock, parseBlocks, parseListItems, removeQuotePrefixes } from './markdownBlocks';
import { parseMarkdownTable, splitCells } from './markdownTable';
import { findPlainTable } from './plainTable';
import { Table } from './Table';

interface BlockProps {
  block: AnswerBlock;
  /** More text can still arrive at the end of this block. */
  isOpen: boolean;
  depth?: number;
}

/** Shows one block of an answer, such as a paragraph, a list, a table or code. */
export const Block = memo(function Block({ block, isOpen, depth = 0 }: BlockProps) {
  switch (block.kind) {
    case 'paragraph':
      return <Paragraph text={block.text} sources={block.sources} isOpen={isOpen} isNested={depth > 0} />;
    case 'heading':
      return <Heading level={block.level} text={block.text} isOpen={isOpen} isNested={depth > 0} />;
    case 'code':
      return (
        <CodeBlock code={block.text} lang={block.lang} codeMarks={block.codeMarks} isOpen={isOpen && block.isOpen} />
      );
    case 'table':
      return <Table {...parseMarkdownTable(block.text)} dir={textDirection(block.text)} isOpen={isOpen} />;
    case 'list':
      return <List text={block.text} isOpen={isOpen} depth={depth} codeMarks={block.codeMarks} />;
    case 'quote':
      return (
        <blockquote className={styles.quote} dir={textDirection(block.text) ?? 'auto'}>
          <NestedBlocks
            text={removeQuotePrefixes(block.text)}
            isOpen={isOpen}
            depth={depth + 1}
            codeMarks={block.codeMarks}
          />
        </blockquote>
      );
    case 'divider':
      return <hr className={styles.divider} />;
  }
});

interface NestedBlocksProps {
  text: string;
  isOpen: boolean;
  depth: number;
  codeMarks: number;
}

const NestedBlocks = memo(function NestedBlocks({ text, isOpen, depth, codeMarks }: NestedBlocksProps) {
  const blocks = useMemo(() => parseBlocks(text, { depth, codeMarks }), [text, depth, codeMarks]);
  return blocks.map((block, place) => (
    <Block key={block.start} block={block} isOpen={isOpen && place === blocks.length - 1} depth={depth} />
  ));
});

function List({ text, isOpen, depth, codeMarks }: NestedBlocksProps) {
  const items = parseListItems(text);
  const first = items[0]?.number ?? null;
  const Tag = first === null ? 'ul' : 'ol';
  const digits = items.reduce((most, { number }) => Math.max(most, String(number ?? '').length), 0);
  // In the Arabic interface, a nested list runs like the list around it, so that all markers stand on the same side.
  const direction = textDirection(text);
  let marksBefore = codeMarks;
  return (
    <Tag
      className={styles.list}
      dir={direction && depth > 0 ? undefined : (direction ?? 'auto')}
      start={first ?? undefined}
      // The numbers stand in the padding before the text. Without enough padding, a long number would be cut off.
      style={digits > 2 ? { paddingInlineStart: `${digits + 0.7}ch` } : undefined}
    >
      {items.map((item, place) => {
        const marksBeforeItem = marksBefore;
        marksBefore += countCodeMarks(item.text);
        const isLast = place === items.length - 1;
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: the items of an answer never change places.
          <li key={place} value={item.number ?? undefined}>
            <NestedBlocks text={item.text} isOpen={isOpen && isLast} depth={depth + 1} codeMarks={marksBeforeItem} />
          </li>
        );
      })}
    </Tag>
  );
}

/** The beginning of a line that may still become a list, a heading, code or a table. Until then, it isn't shown. */
const UNDECIDED_START = /^(?:\d{1,2}|[-*+#>~`|$\\]{1,3})$/;

/** Matches a ticked item in a to-do list. Its "x" must not decide in which direction the text runs. */
const CHECK = /^\[x\](?=\s)/i;

/** An answer's headings begin with h3, because the page has its own headings above them. */
const HEADING_TAGS = ['h3', 'h4', 'h5', 'h6'] as const;

interface HeadingProps {
  level: number;
  text: string;
  isOpen: boolean;
  isNested: boolean;
}

function Heading({ level, text, isOpen, isNested }: HeadingProps) {
  const Tag = HEADING_TAGS[level - 1] ?? 'h6';
  return (
    <Tag className={styles.heading} data-level={level} dir={isNested ? undefined : textDirection(text)}>
      <InlineText text={text} isOpen={isOpen} />
    </Tag>
  );
}

interface ParagraphProps {
  text: string;
  sources: string[];
  isOpen: boolean;
  /** The list or quote around the paragraph has already set the text direction. */
  isNested: boolean;
}

function Paragraph({ text, sources, isOpen, isNested }: ParagraphProps) {
  const table = useMemo(() => findPlainTable(text), [text]);
  if (isOpen && UNDECIDED_START.test(text)) return null;
  const [check = ''] = CHECK.exec(text) ?? [];
  // The first row of a table is shown as a table even before the line of dashes below it arrives.
  const head = isOpen && !table && /^\s*\|/.test(text) ? splitCells(text) : undefined;
  const rest = text.slice(check.length);
  const content = (
    <>
      {check && <bdi>{check}</bdi>}
      <InlineText text={rest} isOpen={isOpen} />
    </>
  );
  return (
    <>
      {table && <Table {...table} dir={textDirection(text)} isPlain isOpen={isOpen} />}
      {head && <Table header={head} body={[]} dir={textDirection(text)} isOpen={isOpen} />}
      {!table && !head && text !== '' && (
        <p className={styles.paragraph} dir={isNested ? undefined : (textDirection(text) ?? 'auto')}>
          {/* The paragraph itself keeps the direction of its list, so that the words stay beside their number. */}
          {isNested && isForeignText(rest) ? <span dir="ltr">{content}</span> : content}
        </p>
      )}
      {sources.length > 0 && <SourceList addresses={sources} />}
    </>
  );
}

function SourceList({ addresses }: { addresses: string[] }) {
  const { t } = useLanguage();
  const hasLinks = use(AnswerSourcesContext) !== null;
  const { isOpen, toggle } = use(SourceListsContext);
  const list = (
    <ul className={styles.sources} hidden={hasLinks && !isOpen}>
      {addresses.map((address, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the same address can occur twice in the list.
        <li key={place}>
          <AnswerLink address={address} label={address} />
        </li>
      ))}
    </ul>
  );
  if (!hasLinks) return list;
  return (
    <div className={styles.sourceBox}>
      {list}
      <button type="button" className={styles.sourceButton} aria-expanded={isOpen} onClick={toggle}>
        {t(isOpen ? 'chat:collapse' : 'chat:expand')}
      </button>
    </div>
  );
}
