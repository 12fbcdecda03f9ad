// Turns TeX into markup. The renderer with its styles and fonts is loaded for the first formula; answers with many
// formulas are drawn in slices, so that the page answers to the user in between.
import { prepareCopying } from '../copying/prepareCopying';
import type { FormulaMarkup, toMarkup } from './katexParts';

const SLICE_MS = 8;
/** Remembered markup still has to be read and laid out by the browser. */
const CHARACTERS_PER_MS = 2000;
const MOST_KEPT = 2000;

interface Request {
  source: string;
  isDisplayed: boolean;
  onMarkup: (markup: FormulaMarkup) => void;
}

const waitingRequests = new Set<Request>();
const rendered = new Map<string, FormulaMarkup>();
let renderer: typeof toMarkup | undefined;
let isLoading = false;
let sliceMs = 0;
let isSlicePlanned = false;

/** The markup when it can be had at once. */
export function tryRenderFormula(source: string, isDisplayed: boolean): FormulaMarkup | undefined {
  if (!renderer || sliceMs > SLICE_MS) return undefined;
  const known = rendered.get(keyOf(source, isDisplayed));
  if (known === undefined) return render(renderer, source, isDisplayed);
  if (known) spendSliceTime(known.length / CHARACTERS_PER_MS);
  return known;
}

/** Formulas that are drawn in one go share a slice. */
function spendSliceTime(ms: number): void {
  if (sliceMs === 0) setTimeout(() => (sliceMs = 0));
  sliceMs += ms;
}

/** Calls back with the markup in a while, unless the returned function is called before. */
export function renderFormulaLater(request: Request): () => void {
  waitingRequests.add(request);
  if (renderer) planSlice();
  else loadFormulaRenderer();
  return () => waitingRequests.delete(request);
}

/** For a page that will show many answers at once: fonts that come later lay all of them out anew. */
export function loadFormulaRenderer(): void {
  if (!isLoading) load();
}

/** A renderer that has come counts as loading: it isn't to come twice. */
async function load(): Promise<void> {
  isLoading = true;
  try {
    const katex = await import('./katexParts');
    await loadFonts();
    renderer = katex.toMarkup;
    // The browser would copy each of a formula's many small pieces as a line of its own.
    prepareCopying();
    // What is drawn for the printer only is drawn after this, and in one go.
    window.addEventListener('beforeprint', drawAtOnce, { capture: true });
    renderWaiting();
  } catch {
    // No connection: the next formula tries again.
    isLoading = false;
    for (const { onMarkup } of waitingRequests) onMarkup(null);
    waitingRequests.clear();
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
  for (const request of waitingRequests) {
    const markup = tryRenderFormula(request.source, request.isDisplayed);
    if (markup === undefined) break;
    waitingRequests.delete(request);
    request.onMarkup(markup);
  }
  if (waitingRequests.size > 0) planSlice();
}

function drawAtOnce(): void {
  sliceMs = Number.NEGATIVE_INFINITY;
  setTimeout(() => (sliceMs = 0));
}

const keyOf = (source: string, isDisplayed: boolean): string => (isDisplayed ? '$$' : '$') + source;

function render(draw: typeof toMarkup, source: string, isDisplayed: boolean): FormulaMarkup {
  const start = performance.now();
  const markup = draw(source, isDisplayed);
  if (rendered.size >= MOST_KEPT) rendered.clear();
  rendered.set(keyOf(source, isDisplayed), markup);
  spendSliceTime(performance.now() - start);
  return markup;
}
