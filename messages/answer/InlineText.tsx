import { memo, type ReactNode, use, useMemo } from 'react';
import { splitLongText } from '~/foundation/format/limitRenderCost';
import { safeHref } from '~/foundation/format/safeHref';
import { currentLanguage } from '~/foundation/shell/language';
import styles from './AnswerText.module.css';
import { AnswerSourcesContext } from './answerContext';
import { removeDirectionMarks } from './code/codeBlocks';
import { Formula, FormulaPlaceholder } from './formulas/Formula';
import { type InlinePiece, parseInline } from './markdownInline';
import { isMisleadingLabel, shortLabelLength } from './webAddress';

interface InlineTextProps {
  text: string;
  isOpen?: boolean;
  isCell?: boolean;
}

/** Shows text with its emphasis, code, formulas and links. */
export const InlineText = memo(function InlineText({ text, isOpen = false, isCell = false }: InlineTextProps) {
  return useMemo(() => draw(parseInline(text, { isOpen, isCell })), [text, isOpen, isCell]);
});

const draw = (pieces: InlinePiece[]): ReactNode[] => pieces.map(drawPiece);

/**
 * Matches numbers of phones and cards, and names such as "C++" and "C#". Within Arabic words, the browser would turn
 * them round: "++C".
 */
const NUMBER_OR_NAME = /^(?:\+\d[\d\s]*|\d+\s[\d\s]*|[a-z][ -~]*[+#])$/i;

/** Matches English sentences. In the Arabic interface, their last mark would stand before them: "?How are you". */
const SENTENCE = /^[a-z][ -~]*[.!?]$/i;

/**
 * Matches numbers with blanks between their digits, and phone numbers, also with hyphens. These have 10 to 15 digits,
 * so that dates such as "01-12-2026" don't count. Also matches a Latin word together with everything up to the next
 * Arabic letter, because the browser keeps the numbers there in order, as in "SA03 8000 0000".
 */
const NUMBER_OR_LATIN_TEXT =
  /[a-z][^\n\u0590-\u08ff]*|(?<![\d.,:/+-])(?:[+0](?:[ -]?\d){9,14}|\+?\d+(?: \d+)+|\+\d{7,})(?![.,:/-]?\d)/gi;
/** Matches the numbers of phones and accounts, and numbers from 1 000 on, but not a row of numbers such as "1 2 3". */
const LONG_NUMBER = /^(?:\+|0\d|[\d ]*\d{3})/;

/** Draws plain text. Within Arabic words, the browser would turn long numbers round: "4567 123 50 966+". */
function drawText(text: string): ReactNode {
  if (currentLanguage() !== 'ar') return splitLongText(text);
  const parts: ReactNode[] = [];
  let end = 0;
  for (const { 0: found, index } of text.matchAll(NUMBER_OR_LATIN_TEXT)) {
    if (!LONG_NUMBER.test(found)) continue;
    parts.push(
      splitLongText(text.slice(end, index)),
      <bdi key={index} dir="ltr">
        {splitLongText(found)}
      </bdi>,
    );
    end = index + found.length;
  }
  return [...parts, splitLongText(text.slice(end))];
}

function drawPiece(piece: InlinePiece, place: number): ReactNode {
  if (typeof piece === 'string') return drawText(piece);
  switch (piece.kind) {
    case 'mark': {
      const Mark = piece.mark;
      const [text, ...rest] = piece.children;
      const isLatin =
        Mark === 'strong' &&
        rest.length === 0 &&
        typeof text === 'string' &&
        (NUMBER_OR_NAME.test(text) || (currentLanguage() === 'ar' && SENTENCE.test(text)));
      return (
        <Mark key={place} dir={isLatin ? 'ltr' : undefined}>
          {draw(piece.children)}
        </Mark>
      );
    }
    case 'code':
      return (
        <code key={place} className={styles.code} translate="no">
          {splitLongText(removeDirectionMarks(piece.text))}
        </code>
      );
    case 'formula':
      if (piece.isArriving)
        return <FormulaPlaceholder key={place} source={piece.source} isDisplayed={piece.isDisplayed} />;
      return <Formula key={`${place} ${piece.source}`} source={piece.source} isDisplayed={piece.isDisplayed} />;
    case 'link':
      return <AnswerLink key={place} address={piece.address} label={piece.label} />;
    case 'source':
      return <SourceNumber key={place} number={piece.number} address={piece.address} />;
    case 'break':
      return <br key={place} />;
  }
}

/**
 * Shows a link, with its real address instead of a misleading label. Shows only the label if the address is unsafe or
 * the links of this answer can't be clicked. The label then becomes a link when the answer is copied.
 */
export function AnswerLink({ address, label }: { address: string; label: string }) {
  const hasLinks = use(AnswerSourcesContext) !== null;
  const href = safeHref(address);
  if (!href) return splitLongText(label);
  if (!hasLinks) return <span data-href={href}>{splitLongText(label)}</span>;
  return (
    <a className={styles.link} href={href} title={href} target="_blank" rel="noopener noreferrer">
      <ShortLabel label={isMisleadingLabel(label, address) ? address : label} />
    </a>
  );
}

/** Shows the beginning of a long label. The rest is hidden, but stays on the page for printing and copying. */
function ShortLabel({ label }: { label: string }) {
  const end = shortLabelLength(label);
  if (end === label.length) return splitLongText(label);
  return (
    <>
      {label.slice(0, end)}
      <span data-dots>...</span>
      <span hidden>{splitLongText(label.slice(end))}</span>
    </>
  );
}

function SourceNumber({ number, address }: { number: number; address?: string }) {
  const sources = use(AnswerSourcesContext);
  const href = sources ? safeHref(address ?? sources[number - 1]) : undefined;
  if (!href) return `[${number}]`;
  return (
    <a className={styles.sourceNumber} href={href} title={href} target="_blank" rel="noopener noreferrer">
      [{number}]
    </a>
  );
}
