// The renderer and its styles come as one part, with the rules for what it may draw.
import katex from 'katex';
import { keepSpacesBetweenWords } from './keepSpacesBetweenWords';
import 'katex/dist/katex.min.css';

const LONGEST_SOURCE = 10_000;

// What could draw many times what was written: commands that a formula defines, or keeps in the renderer's inner ones,
// and the name of a colour, which every sign repeats.
const OWN_COMMAND = /\\(?:[egx]?def|(?:new|renew|provide)command|[a-z]*@)/i;
const LONGEST_WITH_COMMANDS = 500;
const MOST_EXPANSIONS = 25;
const PARAMETER_TWICE = /(#\d).*\1/s;
const LONG_NAME = /[a-z]{100}/i;
/** Firefox takes a multiple of the time for each further one. A continued fraction of ten steps has 33. */
const DEEPEST_ELEMENTS = 40;

/** The formula's markup; null when it can't be drawn and is to be shown as typed. */
export type FormulaMarkup = string | null;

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
      // An answer must not bring links, pictures or styles of its own.
      trust: false,
      maxSize: 40,
      maxExpand: hasCommands ? MOST_EXPANSIONS : undefined,
    });
    return depthOf(markup) > DEEPEST_ELEMENTS ? null : markup;
  } catch {
    return null;
  }
}

/** How deep the formula is nested, counted in its elements for screen readers: TeX has too many ways to write it. */
function depthOf(markup: string): number {
  let depth = 0;
  let deepest = 0;
  // The renderer gives blanks no end.
  for (const tag of markup.match(/<\/?m(?!space)/g) ?? []) {
    depth += tag === '<m' ? 1 : -1;
    deepest = Math.max(deepest, depth);
  }
  return deepest;
}
