// Tells the components of a page about its layout: the column's width, the panel beside the column, and the news.
import { createContext, type ReactNode, type RefCallback, useContext, useMemo } from 'react';
import type { NewsFeed } from '~/frame/news/useNewsFeed';

export interface LayoutContextValue extends NewsFeed {
  /** In pixels. To follow a drag without rendering, use the CSS variable `--layoutWidth`. */
  layoutWidth: number;
  /** The ref for the outer element of the panel beside the column. */
  sidebarRef: RefCallback<HTMLElement>;
  /** The element of the visible panel, if there is one. */
  sidebarElement: HTMLElement | null;
  isResizing: boolean;
}

const LayoutContext = createContext<LayoutContextValue | null>(null);

interface LayoutProviderProps extends Omit<LayoutContextValue, keyof NewsFeed> {
  news: NewsFeed;
  children: ReactNode;
}

/** Passes the layout to the components of a page, which read it with `useLayout`. */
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

/** Returns the layout of the page around the component. */
export function useLayout(): LayoutContextValue {
  const layout = useContext(LayoutContext);
  if (!layout) throw new Error('useLayout must be used within a LayoutProvider');
  return layout;
}
