// Runs first in the document's head. In another site's frame even naming the browser's storage may throw, and scripts that
// aren't ours, the router's among them, name it: they get one that lives as long as the page.
export const storageScript = `(function () {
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
    try { owner[name]; } catch (error) { Object.defineProperty(owner, name, replacement); }
  }
  replaceForbidden(window, 'localStorage', { value: createStorage() });
  replaceForbidden(window, 'sessionStorage', { value: createStorage() });
  replaceForbidden(document, 'cookie', { value: '', writable: true });
})();`;
