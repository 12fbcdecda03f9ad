import { useEffect, useState } from 'react';
import { splitLongText } from '~/foundation/format/limitRenderCost';
import styles from '../AnswerText.module.css';
import { makeFocusableIfScrollable } from '../makeFocusableIfScrollable';
import { renderFormulaLater, tryRenderFormula } from './formulaRenderer';

interface FormulaProps {
  source: string;
  isDisplayed: boolean;
}

/** A formula. Give it a key of its source: it keeps what it has drawn. */
export function Formula({ source, isDisplayed }: FormulaProps) {
  const [markup, setMarkup] = useState(() => tryRenderFormula(source, isDisplayed));
  const isPending = markup === undefined;

  useEffect(() => {
    if (isPending) return renderFormulaLater({ source, isDisplayed, onMarkup: setMarkup });
  }, [isPending, source, isDisplayed]);

  if (markup === null) return <code className={styles.code}>{splitLongText(source.trim())}</code>;
  if (isPending) return <FormulaPlaceholder source={source} isDisplayed={isDisplayed} />;
  const drawn = { className: classOf(isDisplayed), ref: isDisplayed ? makeFocusableIfScrollable : undefined };
  // biome-ignore lint/security/noDangerouslySetInnerHtml: the renderer's own markup; with trust off it holds nothing of the answer's.
  return <span {...drawn} dangerouslySetInnerHTML={{ __html: markup }} />;
}

const classOf = (isDisplayed: boolean) => (isDisplayed ? styles.displayedFormula : styles.formula);

/** Keeps the place of a formula that is on its way, so that the text around it doesn't jump. Copied, it is its TeX. */
export const FormulaPlaceholder = ({ source, isDisplayed }: FormulaProps) => (
  <span
    className={classOf(isDisplayed)}
    data-pending={isDisplayed ? `$$${source.trim()}$$` : `$${source.trim()}$`}
    style={estimateSize(source, isDisplayed)}
  />
);

function estimateSize(source: string, isDisplayed: boolean) {
  if (!isDisplayed) {
    const letters = source.replace(/\\[a-z]+|[{}^_\s]/gi, '').length;
    return { width: `${Math.min(letters + 1, 30) * 0.6}em` };
  }
  const rows = source.split('\\\\').length;
  const isTall = /\\(?:d?frac|sum|int|prod|lim)/.test(source);
  return { height: `${rows * (isTall ? 2.8 : 1.5)}em` };
}
