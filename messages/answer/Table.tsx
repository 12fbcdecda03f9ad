import styles from './AnswerText.module.css';
import { InlineText } from './InlineText';
import { makeFocusableIfScrollable } from './makeFocusableIfScrollable';
import type { TableData } from './markdownTable';

interface TableProps extends TableData {
  isOpen: boolean;
}

/** A table that scrolls sideways where it is wider than the answer. */
export function Table({ header, body, align = [], isOpen }: TableProps) {
  const columns = body[0]?.length ?? 1;
  return (
    <div ref={makeFocusableIfScrollable} className={styles.tableScroller}>
      <table className={styles.table} dir="auto">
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
            // biome-ignore lint/suspicious/noArrayIndexKey: neither do rows.
            <tr key={place}>
              {row.map((cell, column) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: as above.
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
