// Shows what an answer's web page looks like, beside the chat or over it.
import { Suspense, useEffect, useRef } from 'react';
import { useCanvas } from '~/foundation/shell/canvas';
import { useCloseOnBack } from '~/foundation/shell/dialogHistory';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import { lazyPart } from '~/foundation/ui/lateParts/lazyPart';
import { useIsNarrow } from '~/foundation/ui/screen';
import styles from './HtmlPreviewPanel.module.css';

const PreviewFrame = lazyPart(() => import('./PreviewFrame'));

export function HtmlPreviewPanel() {
  const { t } = useLanguage();
  const { isCanvasOpen, canvasHtmlContent, handleCloseCanvas } = useCanvas();
  const title = t('common:html_preview');
  // Also beside the chat: whoever goes back there means the panel, not the chat before.
  useCloseOnBack(isCanvasOpen, handleCloseCanvas);
  // There it covers the chat.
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
      <Suspense>{isCanvasOpen && <PreviewFrame key={canvasHtmlContent} html={canvasHtmlContent} />}</Suspense>
    </aside>
  );
}

/** Where the panel covers the chat, its button has the focus. What opened the panel gets it back. */
function useFocusWhileOpen(isOpen: boolean, isOver: boolean) {
  const button = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    const opener = document.activeElement;
    if (!isOpen || !(opener instanceof HTMLElement)) return;
    if (isOver) button.current?.focus();
    return () => {
      // Unless it went elsewhere. A closed panel can't keep it.
      const holder = document.activeElement;
      if (holder === button.current || holder === document.body) opener.focus({ preventScroll: true });
    };
  }, [isOpen, isOver]);
  return button;
}
