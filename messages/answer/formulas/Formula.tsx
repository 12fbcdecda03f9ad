import { useEffect, useState } from 'react';
import { splitLongText } from '~/foundation/format/limitRenderCost';
import styles from '../AnswerText.module.css';
import { makeFocusableIfScrollable } from '../makeFocusableIfScrollable';
import { renderFormulaLater, tryRenderFormula } from './formulaRenderer';

interface FormulaProps {
  source: string;
  isDisplayed: boolean;
}

/** Shows a formula. Its `key` must contain the source, because the component keeps the markup that it has drawn. */
export function Formula({ source, isDisplayed }: FormulaProps) {
  const [markup, setMarkup] = useState(() => tryRenderFormula(source, isDisplayed));
  const isPending = markup === undefined;

  useEffect(() => {
    if (isPending) return renderFormulaLater({ source, isDisplayed, onMarkup: setMarkup });
  }, [isPending, source, isDisplayed]);

  if (markup === null) return <code className={styles.code}>{splitLongText(source.trim())}</code>;
  if (isPending) return <FormulaPlaceholder source={source} isDisplayed={isDisplayed} />;
  const drawn = { className: classOf(isDisplayed), ref: isDisplayed ? makeFocusableIfScrollable : undefined };
  // biome-ignore lint/security/noDangerouslySetInnerHtml: the renderer writes this markup; with `trust` off it contains no markup of the answer.
  return <span {...drawn} translate="no" dangerouslySetInnerHTML={{ __html: markup }} />;
}

const classOf = (isDisplayed: boolean) => (isDisplayed ? styles.displayedFormula : styles.formula);

/** Reserves space for a formula that isn't drawn yet, so that the text doesn't jump. When copied, it becomes TeX. */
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
