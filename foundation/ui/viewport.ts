/**
 * The page's viewport settings. With `resizes-content`, a phone's keyboard shrinks the page and doesn't cover the
 * composer.
 */
export const VIEWPORT = 'width=device-width, initial-scale=1, viewport-fit=cover, interactive-widget=resizes-content';

/**
 * Runs in the document's head, and sets a maximum scale on iPhones only. Without a maximum scale, an iPhone zooms into
 * each small text field that gets the focus. Users can still zoom further with two fingers there, which other phones
 * would prevent.
 */
export const viewportScript = `if (CSS.supports('-webkit-touch-callout', 'none')) {
  var viewport = document.createElement('meta');
  viewport.name = 'viewport';
  viewport.content = '${VIEWPORT}, maximum-scale=1';
  document.head.append(viewport);
}`;
