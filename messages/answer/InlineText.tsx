import { memo, type ReactNode, use, useMemo } from 'react';
import { splitLongText } from '~/foundation/format/limitRenderCost';
import { safeHref } from '~/foundation/format/safeHref';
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

function drawPiece(piece: InlinePiece, place: number): ReactNode {
  if (typeof piece === 'string') return splitLongText(piece);
  switch (piece.kind) {
    case 'mark': {
      const Mark = piece.mark;
      const [text, ...rest] = piece.children;
      const isLatin = Mark === 'strong' && rest.length === 0 && typeof text === 'string' && NUMBER_OR_NAME.test(text);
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
