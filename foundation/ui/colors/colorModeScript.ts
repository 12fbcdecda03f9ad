// The script in the `<head>` that sets the colour mode before the first paint. Otherwise a dark page would flash white.

/** The name of the cookie that stores whether the user sees light or dark pages. */
export const COLOR_MODE_COOKIE = 'mantine-color-scheme';
/** How long the browser keeps the cookie with the colour mode. */
export const COLOR_MODE_DAYS = 365;

/** The script that sets the stored mode. If there is none, it sets the system's mode and stores it for later visits. */
export const colorModeScript = `(function () {
  var stored = document.cookie.match(/(?:^|; )${COLOR_MODE_COOKIE}=(light|dark)(?:;|$)/);
  var mode = stored ? stored[1] : matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light';
  document.documentElement.setAttribute('data-mantine-color-scheme', mode);
  if (!stored) document.cookie = '${COLOR_MODE_COOKIE}=' + mode + '; path=/; max-age=${COLOR_MODE_DAYS * 86_400}';
})();`;
