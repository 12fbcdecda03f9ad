// Shows the web page from an answer, beside the chat or, on narrow screens, over the chat.
import { Suspense, useEffect, useRef } from 'react';
import { closeCanvas, useCanvas } from '~/foundation/shell/canvas';
import { useCloseOnBack } from '~/foundation/shell/dialogHistory';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import { lazyPart } from '~/foundation/ui/lateParts/lazyPart';
import { useIsNarrow } from '~/foundation/ui/screen';
import styles from './HtmlPreviewPanel.module.css';

const PreviewFrame = lazyPart(() => import('./PreviewFrame'));

/** Shows the panel with the web page that the model has written in an answer. */
export function HtmlPreviewPanel() {
  const { t } = useLanguage();
  const { isCanvasOpen, canvasHtmlContent, canvasRunCount, handleCloseCanvas } = useCanvas();
  const title = t('common:html_preview');
  // Back closes the panel, even if the chat is visible beside it, because the user doesn't expect to leave the chat.
  useCloseOnBack(isCanvasOpen, handleCloseCanvas);
  // The panel also closes when the user leaves the chat page.
  useEffect(() => closeCanvas, []);
  // On narrow screens, the panel covers the chat.
  const isNarrow = useIsNarrow();
  const closeButton = useFocusWhileOpen(isCanvasOpen, isNarrow);

  return (
    <aside className={styles.panel} aria-label={title} data-open={isCanvasOpen || undefined} inert={!isCanvasOpen}>
      <header className={styles.header}>
        <h2>{title}</h2>
        <IconButton ref={closeButton} size={40} label={t('common:close')} onClick={handleCloseCanvas}>
          <CloseIcon size="20px" />
        </IconButton>
      </header>
      {/* Each run loads the page anew, because a link can have led away from it. */}
      <Suspense>{isCanvasOpen && <PreviewFrame key={canvasRunCount} html={canvasHtmlContent} />}</Suspense>
    </aside>
  );
}

/**
 * Focuses the close button when the panel opens and covers the chat. When the panel closes, focuses the element that
 * had the focus before.
 */
function useFocusWhileOpen(isOpen: boolean, isOver: boolean) {
  const button = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    const opener = document.activeElement;
    if (!isOpen || !(opener instanceof HTMLElement)) return;
    if (isOver) button.current?.focus();
    return () => {
      // Does nothing if the user has focused another element meanwhile. If the closed panel has lost the focus,
      // `document.body` is the active element.
      const holder = document.activeElement;
      if (holder === button.current || holder === document.body) opener.focus({ preventScroll: true });
    };
  }, [isOpen, isOver]);
  return button;
}
