/** With `resizes-content`, a phone's keyboard makes the page smaller and doesn't cover the composer. */
export const VIEWPORT = 'width=device-width, initial-scale=1, viewport-fit=cover, interactive-widget=resizes-content';

/**
 * A script that sets a maximum scale on iPhones and iPads. Otherwise they zoom into each small text field that gets
 * the focus. Users can still zoom further with two fingers there, but other phones would prevent that.
 */
export const viewportScript = `if (CSS.supports('-webkit-touch-callout', 'none')) {
  var viewport = document.createElement('meta');
  viewport.name = 'viewport';
  viewport.content = '${VIEWPORT}, maximum-scale=1';
  document.head.append(viewport);
}`;
