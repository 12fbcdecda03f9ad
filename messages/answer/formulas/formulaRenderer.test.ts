// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { renderFormulaLater, tryRenderFormula } from './formulaRenderer';

const SOURCES = Array.from({ length: 200 }, (_, n) => `\\frac{x^{${n}}}{\\sqrt{y_{${n}}}}`);

test('cached formulas are also drawn in slices of time, so a chat with many of them opens without delay', async () => {
  await Promise.all(
    SOURCES.map(
      (source) => new Promise((resolve) => renderFormulaLater({ source, isDisplayed: true, onMarkup: resolve })),
    ),
  );
  // Waits for a new slice of time, because the present one may be used up.
  await new Promise((resolve) => setTimeout(resolve));
  const atOnce = SOURCES.filter((source) => tryRenderFormula(source, true));
  expect(atOnce.length).toBeGreaterThan(0);
  expect(atOnce.length).toBeLessThan(SOURCES.length / 4);
});
