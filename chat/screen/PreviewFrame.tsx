// The frame in which an answer's web page runs. The page has the keyboard only once the user has gone there: while one
// of our fields has the focus, a press on the page goes there and does nothing else.
import { useEffect, useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import styles from './HtmlPreviewPanel.module.css';
import { createPreviewProps } from './previewPage';

const findField = (holder: EventTarget | null) =>
  holder instanceof HTMLElement && holder.matches('input, textarea, select, [contenteditable]') ? holder : null;

export default function PreviewFrame({ html }: { html: string }) {
  const frame = useRef<HTMLIFrameElement>(null);
  /** Ours, in which the user writes. */
  const field = useRef<HTMLElement>(null);
  const [isWriting, setIsWriting] = useState(false);
  const [hasStolenFocus, setHasStolenFocus] = useState(false);
  const page = useMemo(() => createPreviewProps(html, !hasStolenFocus), [html, hasStolenFocus]);
  const isRunning = page.sandbox !== '';

  useEffect(() => {
    if (!isRunning) return;
    const end = new AbortController();
    const look = () => {
      if (field.current && document.activeElement === frame.current) {
        // First, or it would take it again.
        flushSync(() => setHasStolenFocus(true));
        field.current.focus({ preventScroll: true });
        return;
      }
      field.current = findField(document.activeElement);
      setIsWriting(field.current !== null);
    };
    // Firefox says a moment later where the focus went.
    const onBlur = () => (document.activeElement === document.body ? setTimeout(look) : look());
    const onKeyDown = ({ key }: KeyboardEvent) => {
      if (key === 'Tab') field.current = null;
    };
    // In Firefox a page that answers its loss of the focus has it back before anything is heard of it.
    const onMouseDown = ({ target }: MouseEvent) => {
      field.current = findField(target) ?? field.current;
    };
    look();
    window.addEventListener('blur', onBlur, end);
    window.addEventListener('focusin', look, end);
    window.addEventListener('mousedown', onMouseDown, end);
    window.addEventListener('mouseup', look, end);
    window.addEventListener('keyup', look, end);
    window.addEventListener('keydown', onKeyDown, end);
    return () => end.abort();
  }, [isRunning]);

  const goThere = (event: React.MouseEvent) => {
    if (!isRunning || !isWriting) return;
    event.preventDefault();
    field.current = null;
    frame.current?.focus();
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: by keyboard one gets into the frame itself
    <div className={styles.page} onMouseDown={goThere}>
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
