// Replaces browser storage that is blocked. Runs in the page's `<head>`, before any script that reads the storage.
// - In a frame of another site, reading `window.localStorage` may throw or return null. Libraries such as the router
//   read it without a check, so they get a storage in memory, which is lost when the page is reloaded or closed.
// - In the iPhone application, pages have local storage but no cookies, so cookies are kept in the local storage.
export const storageFallbackScript = `(function () {
  function createStorage() {
    var kept = new Map();
    return {
      get length() { return kept.size; },
      key: function (place) { return Array.from(kept.keys())[place] || null; },
      getItem: function (name) { return kept.has(name) ? kept.get(name) : null; },
      setItem: function (name, value) { kept.set(name, String(value)); },
      removeItem: function (name) { kept.delete(name); },
      clear: function () { kept.clear(); }
    };
  }
  function replaceForbidden(owner, name, replacement) {
    try { if (owner[name] !== null) return; } catch (error) {}
    Object.defineProperty(owner, name, replacement);
  }
  replaceForbidden(window, 'localStorage', { value: createStorage() });
  replaceForbidden(window, 'sessionStorage', { value: createStorage() });
  replaceForbidden(document, 'cookie', { value: '', writable: true });

  var COOKIE = 'cookie:';
  function readCookies() {
    return Object.keys(localStorage).filter(function (key) { return key.startsWith(COOKIE); })
      .map(function (key) { return key.slice(COOKIE.length) + '=' + localStorage.getItem(key); }).join('; ');
  }
  function writeCookie(text) {
    var parts = /^\\s*([^=;]+)=([^;]*)(.*)/.exec(text);
    if (!parts) return;
    var ends = /expires=([^;]+)/i.exec(parts[3]);
    var isOver = /max-age=(0|-)/i.test(parts[3]) || (ends && Date.parse(ends[1]) < Date.now());
    if (isOver) localStorage.removeItem(COOKIE + parts[1]);
    else localStorage.setItem(COOKIE + parts[1], parts[2]);
  }
  function hasCookies() {
    document.cookie = 'kept=yes; path=/';
    var isKept = document.cookie.includes('kept=yes');
    document.cookie = 'kept=; Max-Age=0; path=/';
    return isKept;
  }
  if (window.Capacitor && !hasCookies()) Object.defineProperty(document, 'cookie', { get: readCookies, set: writeCookie });
})();`;
