// Tells the components of a page about its layout: the width of the content column, the panel beside the column, and
// the news that the page can show.
import { createContext, type ReactNode, type RefCallback, useContext, useMemo } from 'react';
import type { NewsFeed } from '~/frame/news/useNewsFeed';

/** What `useLayout` returns: the width of the content column, the panel beside the column, and the news. */
export interface LayoutContextValue extends NewsFeed {
  /**
   * The width of the content column, in pixels. While the user drags the column's edge, this value may come late. The
   * CSS variable `--layoutWidth` changes at once, and nothing has to render for it.
   */
  layoutWidth: number;
  /**
   * A panel beside the content column passes this ref to its outer element, so that the layout can measure the panel.
   */
  sidebarRef: RefCallback<HTMLElement>;
  /** The panel beside the content column, if there is one. If there are two, the one that was mounted last. */
  sidebarElement: HTMLElement | null;
  isResizing: boolean;
}

const LayoutContext = createContext<LayoutContextValue | null>(null);

interface LayoutProviderProps extends Omit<LayoutContextValue, keyof NewsFeed> {
  news: NewsFeed;
  children: ReactNode;
}

/** Provides what `useLayout` returns: the width of the content column, the panel beside the column, and the news. */
export function LayoutProvider({
  layoutWidth,
  sidebarRef,
  sidebarElement,
  isResizing,
  news,
  children,
}: LayoutProviderProps) {
  const value = useMemo(
    () => ({ layoutWidth, sidebarRef, sidebarElement, isResizing, ...news }),
    [layoutWidth, sidebarRef, sidebarElement, isResizing, news],
  );
  return <LayoutContext value={value}>{children}</LayoutContext>;
}

/** Returns the width of the page's content column, the panel beside the column, and the news. */
export function useLayout(): LayoutContextValue {
  const layout = useContext(LayoutContext);
  if (!layout) throw new Error('useLayout must be used within a LayoutProvider');
  return layout;
}
