// Runs in the document's head, before anything is painted: without it a dark page would flash white.
export const COLOR_MODE_COOKIE = 'mantine-color-scheme';
export const COLOR_MODE_DAYS = 365;

/** Takes the stored mode, else the system's of this moment, which is stored so that later visits keep it. */
export const colorModeScript = `(function () {
  var stored = document.cookie.match(/(?:^|; )${COLOR_MODE_COOKIE}=(light|dark)(?:;|$)/);
  var mode = stored ? stored[1] : matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light';
  document.documentElement.setAttribute('data-mantine-color-scheme', mode);
  if (!stored) document.cookie = '${COLOR_MODE_COOKIE}=' + mode + '; path=/; max-age=${COLOR_MODE_DAYS * 86_400}';
})();`;
