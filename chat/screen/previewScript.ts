/**
 * Runs in the frame of a web page from an answer, before the page's own scripts. Adds what many pages need and browsers
 * forbid in this frame:
 * - `crypto.randomUUID`, with which pages create the ids of their entries.
 * - `localStorage` and `sessionStorage`. Reading them throws, which would end the page's script. Here, they are in memory,
 *   and a page can still replace them with its own.
 * - The event `submit`. Most browsers neither send a form from this frame nor fire the event. But many pages only handle
 *   the event, and don't need to send anything. So the script fires it when a browser would: after the handlers of the
 *   click or key, and only if the fields are valid. The form still isn't sent.
 */
export const previewScript = `<script>(() => {
  crypto.randomUUID ??= () => URL.createObjectURL(new Blob()).slice(-36);

  const createStorage = () => Object.create({
    getItem(key) { return Object.hasOwn(this, key) ? String(this[key]) : null; },
    setItem(key, value) { this[key] = String(value); },
    removeItem(key) { delete this[key]; },
    clear() { for (const key of Object.keys(this)) delete this[key]; },
    key(index) { return Object.keys(this)[index] ?? null; },
    get length() { return Object.keys(this).length; },
  });
  for (const name of ['localStorage', 'sessionStorage']) {
    try { window[name]; } catch {
      Object.defineProperty(window, name, { value: createStorage(), configurable: true, writable: true });
    }
  }

  HTMLFormElement.prototype.requestSubmit = function (submitter = null) {
    if (!this.isConnected) return;
    if (!this.noValidate && !submitter?.formNoValidate && !this.reportValidity()) return;
    const event = new SubmitEvent('submit', { bubbles: true, cancelable: true, submitter });
    if (this.dispatchEvent(event) && this.method === 'dialog') this.closest('dialog')?.close(submitter?.value);
  };
  // Safari fires the event itself, right after the click or key.
  let isFiredByBrowser = false;
  addEventListener('submit', ({ isTrusted }) => { isFiredByBrowser ||= isTrusted; }, true);
  const submitAfter = (event, form, submitter) => setTimeout(() => {
    if (isFiredByBrowser || event.defaultPrevented || submitter?.matches(':disabled')) return;
    form.requestSubmit(submitter);
  });

  const isSubmitButton = ({ type }) => type === 'submit' || type === 'image';
  addEventListener('click', (event) => {
    const button = event.target.closest?.('button, input');
    if (button?.form && isSubmitButton(button)) submitAfter(event, button.form, button);
  }, true);

  // In a form with a submit button, Enter clicks this button. In other forms, it submits the only line of text.
  const LINE = /^(date|datetime-local|email|month|number|password|search|tel|text|time|url|week)$/;
  addEventListener('keypress', (event) => {
    const { target: { form }, key } = event;
    if (key !== 'Enter' || !form || [...form.elements].some(isSubmitButton)) return;
    const lines = [...form.elements].filter(({ type }) => LINE.test(type));
    if (lines.length === 1 && lines[0] === event.target) submitAfter(event, form);
  }, true);
})()</script>`;
