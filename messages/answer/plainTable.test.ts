/*
 * Checks how text becomes the cells of a table, and which paragraphs must stay text. Whole
 * paragraphs go through `findPlainTable`, which gives a table or undefined. A markdown table goes
 * through `parseMarkdownTable`, which also reads the alignment and fills short rows. The last
 * cases call `splitCells` on single rows, where a "$" can belong to a price or open a formula.
 */
import { describe, expect, test } from 'vitest';
import { parseMarkdownTable, splitCells } from './markdownTable';
import { findPlainTable } from './plainTable';

describe('findPlainTable', () => {
  // In the case with 3, 3, 3, 3 and 7 bars, the usual count is 3 and four of the five rows have
  // it, more than the required 70%. The odd row keeps its six cells, because `readBarTable`
  // doesn't make the rows equally long.
  test.each<[string, string, string[][]]>([
    [
      'rows between bars',
      '|a|b|\n|1|2|',
      [
        ['a', 'b'],
        ['1', '2'],
      ],
    ],
    [
      'tabs, with an empty cell',
      'a\tb\tc\n1\t\t3\nx  y',
      [
        ['a', 'b', 'c'],
        ['1', '', '3'],
        ['x  y', '', ''],
      ],
    ],
    [
      'columns separated by spaces',
      'Name  Age\nAnn   30',
      [
        ['Name', 'Age'],
        ['Ann', '30'],
      ],
    ],
    [
      'rows that mostly have the same number of bars',
      '|a|b|\n|1|2|\n|3|4|\n|5|6|\n|7|8|||||',
      [
        ['a', 'b'],
        ['1', '2'],
        ['3', '4'],
        ['5', '6'],
        ['7', '8', '', '', '', ''],
      ],
    ],
    [
      'rows with formulas',
      '|Norm|$|x|$|\n|Square|$|x|^2$|',
      [
        ['Norm', '$|x|$'],
        ['Square', '$|x|^2$'],
      ],
    ],
    [
      'a table drawn with lines, with an empty cell',
      '┌───┬───┐\n│ a │ b │\n╞═══╪═══╡\n│   │ 2 │\n└───┴───┘',
      [
        ['a', 'b'],
        ['', '2'],
      ],
    ],
    [
      'a table drawn without a frame, with empty cells',
      'Name │ Age\n─────┼────\nAnn  │ 30\nBob  │\n     │ 40',
      [
        ['Name', 'Age'],
        ['Ann', '30'],
        ['Bob', ''],
        ['', '40'],
      ],
    ],
  ])('finds %s', (_name, text, rows) => {
    const table = findPlainTable(text);
    expect(table && [table.header, ...table.body]).toEqual(rows);
  });

  // Rows with 3, 3, 6, 6 and 9 bars have the usual count 6, the last of the two most frequent
  // ones, but just two of the five rows are within 1 of it.
  test.each([
    ['prose', 'One line\nand another'],
    ['one line', 'a  b'],
    ['a paragraph with one double space', 'It was late.  So we\nwent home and\nslept.'],
    ['bold text', '**a**  b\nc  d'],
    ['an assignment', 'a  b\nx = 1'],
    ['indented lines', 'a  b\n    c  d'],
    ['rows with different numbers of bars', '|a|b|\n|a|b|\n|a|b|c|d|e|\n|a|b|c|d|e|\n|a|b|c|d|e|f|g|h|'],
    ['a part of a tree of files', '│   ├── a\n│   └── b'],
    ['formulas', 'If $|x| < 1$, the series converges.\nIf $|x| > 1$, it diverges.'],
    ['text beside a line', '│ One line\n│ and another'],
    ['a tree of files', 'src\n├── a\n│   ├── b\n│   └── c'],
  ])('finds no table in %s', (_name, text) => {
    expect(findPlainTable(text)).toBeUndefined();
  });
});

test('a "|" within code or a formula does not end a cell', () => {
  // The last row has one cell, since "\|" doesn't end it, and `padRows` adds the empty second one.
  const table = parseMarkdownTable('| a | b |\n|:-:|--:|\n| `x|y` | $|x|=1$ |\n| $5 | $6 |\n| one \\| two |');
  expect(table.align).toEqual(['center', 'right']);
  expect(table.body).toEqual([
    ['`x|y`', '$|x|=1$'],
    ['$5', '$6'],
    ['one | two', ''],
  ]);
});

// Between the two "$" of "$5 | 10$" stands "5 | 10", which matches `TWO_PRICES`, so its bar ends a
// cell.
test.each([
  ['Norm | $\\|v\\|$ | length', ['Norm', '$|v|$', 'length']],
  ['5$ | 10-20 | $P(A|B)$', ['5$', '10-20', '$P(A|B)$']],
  ["Joe's | $$ | Family-friendly | $$$", ["Joe's", '$$', 'Family-friendly', '$$$']],
  ['$100/year | US$ only', ['$100/year', 'US$ only']],
  ['$5 | 10$ | $| \\psi \\rangle$', ['$5', '10$', '$| \\psi \\rangle$']],
])('splits the row %j, although it contains money and formulas', (row, cells) => {
  expect(splitCells(`| ${row} |`)).toEqual(cells);
});
