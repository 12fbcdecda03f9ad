// The layout of every page: a header above a centred column. On most pages, users can drag the column's edges to change
// its width.
import { type CSSProperties, type ReactNode, Suspense, useEffect, useRef } from 'react';
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { useCanvas } from '~/foundation/shell/canvas';
import { useLanguage } from '~/foundation/shell/language';
import { lazyOverlay, lazyPart } from '~/foundation/ui/lateParts/lazyPart';
import { useIsNarrow } from '~/foundation/ui/screen';
import { AppHeader } from '~/frame/header/AppHeader';
import { useNewsFeed } from '~/frame/news/useNewsFeed';
import { LayoutProvider } from './layoutContext';
import styles from './PageLayout.module.css';
import { RouteProgressBar } from './RouteProgressBar';
import { useResizableColumn } from './useResizableColumn';

const IframeHeader = lazyPart(() => import('./IframeHeader'));
const loadPageNews = () => import('~/frame/news/PageNews');
const PageNews = lazyOverlay(loadPageNews);

/**
 * The height of a page's header. Includes an iPhone's status bar, which lies over the page and shows the header's
 * colour.
 */
export const HEADER_HEIGHT = 'calc(50px + env(safe-area-inset-top))';

const RESIZABLE_WIDTH = 'var(--layoutWidth)';

interface PageLayoutProps {
  children: ReactNode;
  /** Replaces the standard header. */
  header?: ReactNode;
  /** The page fills exactly one window height and scrolls inside itself. */
  isPageHeight?: boolean;
  /** A CSS width that replaces the user's own width. Narrow screens ignore this value. */
  forceWidth?: string;
  isVisibleNewsSidebar?: boolean;
}

/** Moves the focus to the page's content, so that keyboard users don't have to go through the header. */
function focusContent(column: HTMLElement | null): void {
  const content = column?.querySelector<HTMLElement>('main') ?? column;
  content?.setAttribute('tabindex', '-1');
  content?.focus({ preventScroll: true });
}

/** Browsers announce the first page to screen readers themselves, so only later pages need the focus. */
let isFirstPage = true;

/** The frame of a page: the header, the column with the content, and the news. */
export function PageLayout({
  children,
  header,
  isPageHeight = true,
  forceWidth,
  isVisibleNewsSidebar = false,
}: PageLayoutProps) {
  const { globalChatWidth, startResizing, sidebarRef, sidebarElement, isResizing, frameRef } = useResizableColumn();
  const isNarrow = useIsNarrow();
  const { isIframe } = useUrlVariant();
  const { isCanvasOpen } = useCanvas();
  const { t } = useLanguage();
  const columnRef = useRef<HTMLDivElement>(null);
  const news = useNewsFeed();
  const { isOpen: areNewsAskedFor, onClose: closeNews } = news.openNews;
  const maxWidth = forceWidth && !isNarrow ? forceWidth : RESIZABLE_WIDTH;

  useEffect(() => {
    // If a field of the page has already taken the focus by itself, the focus stays there.
    if (!isFirstPage && document.activeElement === document.body) focusContent(columnRef.current);
    isFirstPage = false;
  }, []);

  // Loads the code of the news in advance, because on narrow screens the news is hidden until the user opens it. A
  // failure is ignored, because the user hasn't opened the news yet.
  useEffect(() => {
    if (isVisibleNewsSidebar) loadPageNews().catch(() => {});
  }, [isVisibleNewsSidebar]);

  useEffect(() => {
    document.body.style.overflow = isPageHeight ? 'hidden' : '';
  }, [isPageHeight]);

  return (
    <>
      <button type="button" className={styles.skip} onClick={() => focusContent(columnRef.current)}>
        {t('common:skip')} ↓
      </button>
      <RouteProgressBar />
      <div
        ref={frameRef}
        className={styles.frame}
        data-page-height={isPageHeight || undefined}
        style={{ '--headerHeight': HEADER_HEIGHT } as CSSProperties}
      >
        <LayoutProvider
          layoutWidth={globalChatWidth}
          sidebarRef={sidebarRef}
          sidebarElement={sidebarElement}
          isResizing={isResizing}
          news={news}
        >
          {isIframe ? (
            <Suspense fallback={<div style={{ height: HEADER_HEIGHT }} />}>
              <IframeHeader height={HEADER_HEIGHT} maxWidth="100%" />
            </Suspense>
          ) : (
            (header ?? <AppHeader height={HEADER_HEIGHT} maxWidth={maxWidth} />)
          )}
          <div
            ref={columnRef}
            className={styles.column}
            style={{ maxWidth, overflow: isCanvasOpen ? 'hidden' : 'auto' }}
          >
            {!forceWidth && !isIframe && (
              <div className={styles.edges}>
                <div className={styles.leftEdge} onPointerDown={(event) => startResizing(event, true)} />
                <div className={styles.rightEdge} onPointerDown={(event) => startResizing(event, false)} />
              </div>
            )}
            {children}
          </div>
          {!isIframe && (
            <PageNews
              isOpen={areNewsAskedFor || (isVisibleNewsSidebar && !isNarrow)}
              onClose={closeNews}
              isVisibleNewsSidebar={isVisibleNewsSidebar}
            />
          )}
        </LayoutProvider>
      </div>
    </>
  );
}
