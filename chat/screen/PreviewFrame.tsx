// The frame in which the web page from an answer runs. If the web page itself takes the focus from one of our fields,
// its scripts are stopped, because it could read what the user types. When the user clicks on the web page while one of
// our fields has the focus, the first click only moves the focus there. It doesn't press a button or open a link in the
// web page.
import { useEffect, useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import styles from './HtmlPreviewPanel.module.css';
import { createPreviewProps } from './previewPage';

const findField = (holder: EventTarget | null) =>
  holder instanceof HTMLElement && holder.matches('input, textarea, select, [contenteditable]') ? holder : null;

/** Shows the web page that the model has written in an answer, in an iframe of its own. */
export default function PreviewFrame({ html }: { html: string }) {
  const frame = useRef<HTMLIFrameElement>(null);
  /** The field outside the frame that has the focus. */
  const field = useRef<HTMLElement>(null);
  const [isWriting, setIsWriting] = useState(false);
  const [hasStolenFocus, setHasStolenFocus] = useState(false);
  const page = useMemo(() => createPreviewProps(html, !hasStolenFocus), [html, hasStolenFocus]);
  const isRunning = page.sandbox !== '';

  useEffect(() => {
    if (!isRunning) return;
    const end = new AbortController();
    const checkFocus = () => {
      if (field.current && document.activeElement === frame.current) {
        // Stops the scripts in the frame first, otherwise they would take the focus again.
        flushSync(() => setHasStolenFocus(true));
        field.current.focus({ preventScroll: true });
        return;
      }
      field.current = findField(document.activeElement);
      setIsWriting(field.current !== null);
    };
    // Firefox reports the newly focused element only a moment after the event.
    const onBlur = () => (document.activeElement === document.body ? setTimeout(checkFocus) : checkFocus());
    const onKeyDown = ({ key }: KeyboardEvent) => {
      if (key === 'Tab') field.current = null;
    };
    // In Firefox, the web page in the frame can take the focus back from our field before any focus event arrives here.
    // So the field is noted as soon as the user presses the mouse button on it.
    const onMouseDown = ({ target }: MouseEvent) => {
      field.current = findField(target) ?? field.current;
    };
    checkFocus();
    window.addEventListener('blur', onBlur, end);
    window.addEventListener('focusin', checkFocus, end);
    window.addEventListener('mousedown', onMouseDown, end);
    window.addEventListener('mouseup', checkFocus, end);
    window.addEventListener('keyup', checkFocus, end);
    window.addEventListener('keydown', onKeyDown, end);
    return () => end.abort();
  }, [isRunning]);

  const focusPage = (event: React.MouseEvent) => {
    if (!isRunning || !isWriting) return;
    event.preventDefault();
    field.current = null;
    frame.current?.focus();
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: keyboard users move into the frame itself.
    <div className={styles.page} onMouseDown={focusPage}>
      <iframe
        key={page.sandbox}
        ref={frame}
        title="HTML Preview"
        referrerPolicy="no-referrer"
        data-covered={(isRunning && isWriting) || undefined}
        {...page}
      />
    </div>
  );
}
