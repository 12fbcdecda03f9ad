// Turns TeX into markup. The renderer with its styles and fonts is loaded for the first formula; answers with many
// formulas are drawn in slices, so that the page answers to the user in between.
import { prepareCopying } from '../copying/prepareCopying';
import { withBlanksOfWords } from './blanksOfWords';

type TexRenderer = typeof import('katex').default;

const SLICE_MS = 8;
/** Remembered markup still has to be read and laid out by the browser. */
const CHARACTERS_PER_MS = 2000;
const LONGEST_SOURCE = 10_000;
const MOST_KEPT = 2000;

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
type FormulaMarkup = string | null;

interface Request {
  source: string;
  isDisplayed: boolean;
  onMarkup: (markup: FormulaMarkup) => void;
}

const waiting = new Set<Request>();
const rendered = new Map<string, FormulaMarkup>();
let renderer: TexRenderer | undefined;
let isLoading = false;
let sliceMs = 0;
let isSlicePlanned = false;

/** The markup when it can be had at once. */
export function formulaNow(source: string, isDisplayed: boolean): FormulaMarkup | undefined {
  if (!renderer || sliceMs > SLICE_MS) return undefined;
  const known = rendered.get(keyOf(source, isDisplayed));
  if (known === undefined) return render(renderer, source, isDisplayed);
  if (known) spend(known.length / CHARACTERS_PER_MS);
  return known;
}

/** Formulas that are drawn in one go share a slice. */
function spend(ms: number): void {
  if (sliceMs === 0) setTimeout(() => (sliceMs = 0));
  sliceMs += ms;
}

/** Calls back with the markup in a while, unless the returned function is called before. */
export function formulaLater(request: Request): () => void {
  waiting.add(request);
  if (renderer) planSlice();
  else prepareFormulas();
  return () => waiting.delete(request);
}

/** For a page that will show many answers at once: fonts that come later lay all of them out anew. */
export function prepareFormulas(): void {
  if (!isLoading) load();
}

/** A renderer that has come counts as loading: it isn't to come twice. */
async function load(): Promise<void> {
  isLoading = true;
  try {
    const katex = await import('./katexParts');
    await loadFonts();
    renderer = katex.default;
    // The browser would copy each of a formula's many small pieces as a line of its own.
    prepareCopying();
    // What is drawn for the printer only is drawn after this, and in one go.
    window.addEventListener('beforeprint', drawAtOnce, { capture: true });
    renderWaiting();
  } catch {
    // No connection: the next formula tries again.
    isLoading = false;
    for (const { onMarkup } of waiting) onMarkup(null);
    waiting.clear();
  }
}

/** The faces that nearly every formula has. A formula drawn before them would change its size afterwards. */
const FONTS = ['1em KaTeX_Main', 'italic 1em KaTeX_Math', '1em KaTeX_Size1', '1em KaTeX_Size2'];

/** Without a font a formula is still readable, so a failure here is none of its own. */
const loadFonts = () => Promise.allSettled(FONTS.map((font) => document.fonts?.load(font)));

/** One for all that wait: the page answers to the user between two. */
function planSlice(): void {
  if (isSlicePlanned) return;
  isSlicePlanned = true;
  setTimeout(renderWaiting);
}

function renderWaiting(): void {
  isSlicePlanned = false;
  sliceMs = 0;
  for (const request of waiting) {
    const markup = formulaNow(request.source, request.isDisplayed);
    if (markup === undefined) break;
    waiting.delete(request);
    request.onMarkup(markup);
  }
  if (waiting.size > 0) planSlice();
}

function drawAtOnce(): void {
  sliceMs = Number.NEGATIVE_INFINITY;
  setTimeout(() => (sliceMs = 0));
}

const keyOf = (source: string, isDisplayed: boolean): string => (isDisplayed ? '$$' : '$') + source;

function render(katex: TexRenderer, source: string, isDisplayed: boolean): FormulaMarkup {
  const start = performance.now();
  const markup = toMarkup(katex, source, isDisplayed);
  if (rendered.size >= MOST_KEPT) rendered.clear();
  rendered.set(keyOf(source, isDisplayed), markup);
  spend(performance.now() - start);
  return markup;
}

function toMarkup(katex: TexRenderer, source: string, isDisplayed: boolean): FormulaMarkup {
  const hasCommands = OWN_COMMAND.test(source);
  if (source.length > (hasCommands ? LONGEST_WITH_COMMANDS : LONGEST_SOURCE) || LONG_NAME.test(source)) return null;
  if (hasCommands && PARAMETER_TWICE.test(source)) return null;
  try {
    const markup = katex.renderToString(withBlanksOfWords(source), {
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
