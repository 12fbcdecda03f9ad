import { memo } from 'react';
import { textDirection } from '~/foundation/shell/textDirection';
import styles from './AnswerText.module.css';
import { InlineText } from './InlineText';
import { makeFocusableIfScrollable } from './makeFocusableIfScrollable';
import type { TableData } from './markdownTable';

interface TableProps extends TableData {
  /** If it is missing, the table's first letter decides. */
  dir?: 'rtl' | 'ltr';
  /** The table isn't written as markdown. Its headings and its first column aren't broken into lines. */
  isPlain?: boolean;
  isOpen: boolean;
}

/** A table that scrolls sideways if it is wider than the answer. */
export function Table({ header, body, align = [], dir, isPlain, isOpen }: TableProps) {
  const columns = body[0]?.length ?? 1;
  // An Arabic heading alone is enough, so that a table of foreign words under it doesn't turn round while it grows.
  const direction = textDirection(header.join(' ')) === 'rtl' ? 'rtl' : dir;
  return (
    // The scroller has the direction of the table, so that a wide table opens at its first column.
    <div ref={makeFocusableIfScrollable} className={styles.tableScroller} dir={direction ?? 'auto'}>
      <table className={styles.table} dir={direction} data-plain={isPlain}>
        <thead>
          <tr>
            {header.map((cell, column) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: columns never change places.
              <th key={column} align={align[column]} colSpan={header.length === 1 ? columns : undefined}>
                <CellText text={cell} isOpen={isOpen && body.length === 0} />
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {body.map((row, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: rows never change places.
            <tr key={place}>
              {row.map((cell, column) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: columns never change places.
                <td key={column} align={align[column]}>
                  <CellText text={cell} isOpen={isOpen && place === body.length - 1} />
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}

const CellText = memo(function CellText({ text, isOpen }: { text: string; isOpen: boolean }) {
  return (
    <span className={styles.cell} dir={textDirection(text)}>
      <InlineText text={text} isCell isOpen={isOpen} />
    </span>
  );
});
