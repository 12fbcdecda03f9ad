/** A phone's keyboard makes the page smaller instead of lying over the composer. */
export const VIEWPORT = 'width=device-width, initial-scale=1, viewport-fit=cover, interactive-widget=resizes-content';

/**
 * Runs in the document's head. An iPhone zooms into each small field that gets the focus unless a largest scale is set,
 * and lets two fingers go beyond that; any other phone would keep them from it.
 */
export const viewportScript = `if (CSS.supports('-webkit-touch-callout', 'none')) {
  var viewport = document.createElement('meta');
  viewport.name = 'viewport';
  viewport.content = '${VIEWPORT}, maximum-scale=1';
  document.head.append(viewport);
}`;
