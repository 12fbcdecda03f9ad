// Sets the colour mode in the document's head, before the first paint. Otherwise a dark page would flash white.
export const COLOR_MODE_COOKIE = 'mantine-color-scheme';
/** How long the browser keeps the cookie with the colour mode. */
export const COLOR_MODE_DAYS = 365;

/** Uses the stored mode. If there is none, the script uses the system's mode and stores it for later visits. */
export const colorModeScript = `(function () {
  var stored = document.cookie.match(/(?:^|; )${COLOR_MODE_COOKIE}=(light|dark)(?:;|$)/);
  var mode = stored ? stored[1] : matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light';
  document.documentElement.setAttribute('data-mantine-color-scheme', mode);
  if (!stored) document.cookie = '${COLOR_MODE_COOKIE}=' + mode + '; path=/; max-age=${COLOR_MODE_DAYS * 86_400}';
})();`;
