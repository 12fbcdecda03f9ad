// Turns TeX into markup. The renderer is loaded with its styles and fonts for the first formula. Many formulas are
// rendered in short slices of time, so that the page can react to the user in between.
import { prepareCopying } from '../copying/prepareCopying';
import type { FormulaMarkup, toMarkup } from './katexParts';

const SLICE_MS = 8;
/** Estimates how much cached markup the browser can parse and lay out in a millisecond. */
const CHARACTERS_PER_MS = 2000;
const MAX_CACHED = 2000;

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

/**
 * Returns a formula's markup, or undefined if the renderer isn't loaded yet or the present slice of time is used up.
 */
export function tryRenderFormula(source: string, isDisplayed: boolean): FormulaMarkup | undefined {
  if (!renderer || sliceMs > SLICE_MS) return undefined;
  const known = rendered.get(keyOf(source, isDisplayed));
  if (known === undefined) return render(renderer, source, isDisplayed);
  if (known) spendSliceTime(known.length / CHARACTERS_PER_MS);
  return known;
}

/**
 * Adds to the time that is used up in the present slice. Formulas that are rendered directly one after the other share
 * one slice.
 */
function spendSliceTime(ms: number): void {
  if (sliceMs === 0) setTimeout(() => (sliceMs = 0));
  sliceMs += ms;
}

/** Renders a formula in a later slice of time, and then calls `onMarkup`. The returned function cancels the request. */
export function renderFormulaLater(request: Request): () => void {
  waitingRequests.add(request);
  if (renderer) planSlice();
  else loadFormulaRenderer();
  return () => waitingRequests.delete(request);
}

/**
 * Loads the renderer, unless it is loaded or loading. A page that will show many answers at once calls this early,
 * because fonts that arrive later cause a new layout of all of them.
 */
export function loadFormulaRenderer(): void {
  if (!isLoading) load();
}

/**
 * Loads the renderer and its fonts. `isLoading` stays true after a success, so that the renderer isn't loaded twice.
 */
async function load(): Promise<void> {
  isLoading = true;
  try {
    const katex = await import('./katexParts');
    await loadFonts();
    renderer = katex.toMarkup;
    // Loads our code for copying. Without it, the browser would copy each of the many small pieces of a formula onto a
    // line of its own.
    prepareCopying();
    // After this event, the message list draws the rest of a long chat for printing. The formulas there must be
    // complete at once, so `drawAtOnce` lifts the time limit.
    window.addEventListener('beforeprint', drawAtOnce, { capture: true });
    renderWaiting();
  } catch {
    // The renderer couldn't be loaded, for example without a connection. The waiting formulas are shown as typed, and
    // the next formula loads the renderer again.
    isLoading = false;
    for (const { onMarkup } of waitingRequests) onMarkup(null);
    waitingRequests.clear();
  }
}

/** The fonts that nearly every formula needs. A formula that is drawn before they arrive changes its size later. */
const FONTS = ['1em KaTeX_Main', 'italic 1em KaTeX_Math', '1em KaTeX_Size1', '1em KaTeX_Size2'];

/** Never rejects, because a formula is readable even without its fonts. */
const loadFonts = () => Promise.allSettled(FONTS.map((font) => document.fonts?.load(font)));

/** Plans one slice of time for all waiting formulas. The page can react to the user between two slices. */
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
  if (rendered.size >= MAX_CACHED) rendered.clear();
  rendered.set(keyOf(source, isDisplayed), markup);
  spendSliceTime(performance.now() - start);
  return markup;
}
