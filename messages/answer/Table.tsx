import styles from './AnswerText.module.css';
import { InlineText } from './InlineText';
import { makeFocusableIfScrollable } from './makeFocusableIfScrollable';
import type { TableData } from './markdownTable';

interface TableProps extends TableData {
  /** The table isn't written as markdown. Its headings and its first column aren't broken into lines. */
  isPlain?: boolean;
  isOpen: boolean;
}

/** A table that scrolls sideways if it is wider than the answer. */
export function Table({ header, body, align = [], isPlain, isOpen }: TableProps) {
  const columns = body[0]?.length ?? 1;
  return (
    <div ref={makeFocusableIfScrollable} className={styles.tableScroller}>
      <table className={styles.table} dir="auto" data-plain={isPlain}>
        <thead>
          <tr>
            {header.map((cell, column) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: columns never change places.
              <th key={column} align={align[column]} colSpan={header.length === 1 ? columns : undefined}>
                <span className={styles.cell}>
                  <InlineText text={cell} isCell isOpen={isOpen && body.length === 0} />
                </span>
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
                  <span className={styles.cell}>
                    <InlineText text={cell} isCell isOpen={isOpen && place === body.length - 1} />
                  </span>
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}
