// The formula renderer and its styles, which are loaded together, and the limits for what an answer can make it draw.
import katex from 'katex';
import { keepSpacesBetweenWords } from './keepSpacesBetweenWords';
import 'katex/dist/katex.min.css';

const LONGEST_SOURCE = 10_000;

// These patterns find what could make the renderer draw far more than the answer contains:
// - Commands that the formula defines itself, and the renderer's internal commands, whose names contain "@". Formulas
//   with such commands are drawn only within stricter limits.
// - A long colour name, which the renderer repeats for every character. Formulas with such a name aren't drawn.
const OWN_COMMAND = /\\(?:[egx]?def|(?:new|renew|provide)command|[a-z]*@)/i;
const LONGEST_WITH_COMMANDS = 500;
const MOST_EXPANSIONS = 25;
const PARAMETER_TWICE = /(#\d).*\1/s;
const LONG_NAME = /[a-z]{100}/i;
/**
 * How deep a formula can be nested. In Firefox, each further level multiplies the time for drawing the formula. A
 * continued fraction with ten steps has 33 levels.
 */
const DEEPEST_ELEMENTS = 40;

/** The formula's markup, or null if the formula can't be drawn and must be shown as typed. */
export type FormulaMarkup = string | null;

/** Turns the TeX source of a formula into HTML markup. */
export function toMarkup(source: string, isDisplayed: boolean): FormulaMarkup {
  const hasCommands = OWN_COMMAND.test(source);
  if (source.length > (hasCommands ? LONGEST_WITH_COMMANDS : LONGEST_SOURCE) || LONG_NAME.test(source)) return null;
  if (hasCommands && PARAMETER_TWICE.test(source)) return null;
  try {
    const markup = katex.renderToString(keepSpacesBetweenWords(source), {
      displayMode: isDisplayed,
      throwOnError: false,
      errorColor: 'var(--red500)',
      strict: 'ignore',
      // An answer must not add links, pictures or styles of its own.
      trust: false,
      maxSize: 40,
      maxExpand: hasCommands ? MOST_EXPANSIONS : undefined,
    });
    return depthOf(markup) > DEEPEST_ELEMENTS ? null : markup;
  } catch {
    return null;
  }
}

/**
 * Returns how deep a formula is nested. Counts the levels of MathML elements in the markup, because TeX has too many
 * ways to nest a formula.
 */
function depthOf(markup: string): number {
  let depth = 0;
  let deepest = 0;
  // The renderer writes `<mspace>` without an end tag.
  for (const tag of markup.match(/<\/?m(?!space)/g) ?? []) {
    depth += tag === '<m' ? 1 : -1;
    deepest = Math.max(deepest, depth);
  }
  return deepest;
}
