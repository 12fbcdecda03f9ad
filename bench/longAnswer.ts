// Writes an answer of any length, with prose, lists, code, tables and formulas. The text is the same in every run.

const WORDS =
  'the reader sees how a careful plan turns into working software when each step stays small and every result is checked before another one begins while open questions are written down and answered by measuring instead of guessing'.split(
    ' ',
  );

/** Writes a sentence that differs from section to section, so that a renderer can't reuse an earlier section. */
function sentence(seed: number, length: number): string {
  // Each seed starts at another word, and the product term varies the steps between words, so
  // sections aren't just shifted copies. For seed 1, places 0 to 2 give the indexes 7, 13 and 19:
  // "turns step is". The last remainder keeps the index within the list.
  const words = Array.from(
    { length },
    (_, place) => WORDS[(seed * 7 + place * 5 + ((seed * place) % 11)) % WORDS.length],
  );
  const text = words.join(' ');
  return `${text[0]?.toUpperCase()}${text.slice(1)}.`;
}

const paragraph = (seed: number) =>
  [
    sentence(seed, 14),
    `With **emphasis ${seed}**, a piece of \`code_${seed}\` and [a page](https://example.org/page/${seed}).`,
    sentence(seed + 3, 19),
    `The value $x_{${seed}} = \\sqrt{${seed} + y^2}$ follows at once.`,
    sentence(seed + 8, 16),
  ].join(' ');

const list = (seed: number) => [0, 1, 2, 3].map((place) => `- ${sentence(seed + place, 9)}`).join('\n');

/**
 * Odd seeds give TypeScript and even ones Python, so neighbouring sections need different
 * highlighting.
 */
const code = (seed: number) =>
  seed % 2
    ? `\`\`\`typescript
export function total${seed}(items: { price: number; count: number }[]): number {
  // Step ${seed}: cheap goods are counted once.
  const sum = items.reduce((before, { price, count }) => before + price * count, 0);
  return sum > ${seed * 10} ? Math.round(sum * 100) / 100 : 0;
}
\`\`\``
    : `\`\`\`python
def total_${seed}(items: list[dict]) -> float:
    """Step ${seed}: cheap goods are counted once."""
    return sum(item["price"] * item["count"] for item in items if item["count"] > ${seed})

print(total_${seed}([{"price": 3.5, "count": ${seed}}]))
\`\`\``;

/**
 * The colons in the second row centre the owners and align the days right. Days stay below 17:
 * seed 4 in row 5 gives 20 % 17 = 3.
 */
const table = (seed: number) =>
  [
    '| Step | Owner | Days | Notes |',
    '|---|:---:|---:|---|',
    ...[1, 2, 3, 4, 5].map(
      (row) => `| ${seed}.${row} | team ${row} | ${(seed * row) % 17} | ${sentence(seed + row, 5)} |`,
    ),
  ].join('\n');

const formula = (seed: number) =>
  `$$\n\\int_0^{${seed}} \\frac{x^2 + ${seed}}{1 + e^{-x}}\\,dx \\approx \\sum_{k=1}^{n} k^{${seed}}\n$$`;

/**
 * Blank lines keep the Markdown blocks apart. `measureStream` searches for the last heading to
 * check that the answer is whole, so its line must end with the number.
 */
const section = (seed: number) =>
  [`## Section ${seed}`, paragraph(seed), list(seed), code(seed), paragraph(seed + 5), table(seed), formula(seed)].join(
    '\n\n',
  );

/**
 * Adds whole sections until the text is long enough, then cuts it to exactly `length` characters,
 * even inside a code block or formula. A shorter answer is therefore the beginning of a longer
 * one.
 */
export function writeLongAnswer(length: number): string {
  let text = '';
  for (let seed = 1; text.length < length; seed += 1) text += `${section(seed)}\n\n`;
  return text.slice(0, length);
}
