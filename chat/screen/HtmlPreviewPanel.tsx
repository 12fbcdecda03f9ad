// Shows what an answer's web page looks like. The page runs in an origin of its own: it reaches neither the session nor
// the conversation. In the phone application it runs no scripts: the native side answers any frame.
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { useCanvas } from '~/foundation/shell/canvas';
import { useBackCloses } from '~/foundation/shell/dialogHistory';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import { useIsNarrow } from '~/foundation/ui/screen';
import styles from './HtmlPreviewPanel.module.css';

export function HtmlPreviewPanel() {
  const { t } = useLanguage();
  const { isCanvasOpen, canvasHtmlContent, handleCloseCanvas } = useCanvas();
  const title = t('common:html_preview');
  // There it covers the chat.
  const isNarrow = useIsNarrow();
  useBackCloses(isCanvasOpen && isNarrow, handleCloseCanvas);

  return (
    <aside className={styles.panel} aria-label={title} data-open={isCanvasOpen || undefined} inert={!isCanvasOpen}>
      <header className={styles.header}>
        <h2>{title}</h2>
        <IconButton size={40} label={t('common:close')} onClick={handleCloseCanvas}>
          <CloseIcon size="20px" />
        </IconButton>
      </header>
      {isCanvasOpen && (
        <iframe
          className={styles.page}
          title="HTML Preview"
          sandbox={isNativePlatform() ? '' : 'allow-scripts'}
          srcDoc={canvasHtmlContent}
        />
      )}
    </aside>
  );
}
