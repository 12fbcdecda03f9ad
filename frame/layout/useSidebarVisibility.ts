import { useEffect, useEffectEvent, useState } from 'react';
import { MIN_SIDEBAR_WIDTH } from './columnWidth';
import { useLayout } from './layoutContext';

/**
 * Tells whether the panel beside the content column, such as the list of chats, is wide enough to be shown. Calls
 * `onResize` each time the panel's size changes.
 */
export function useSidebarVisibility(onResize?: () => void): { isShowSidebar: boolean } {
  const { sidebarElement } = useLayout();
  const [isShowSidebar, setIsShowSidebar] = useState(false);
  const reportResize = useEffectEvent(() => onResize?.());

  useEffect(() => {
    if (!sidebarElement) return;
    const observer = new ResizeObserver(() => {
      setIsShowSidebar(sidebarElement.offsetWidth >= MIN_SIDEBAR_WIDTH);
      reportResize();
    });
    observer.observe(sidebarElement);
    return () => observer.disconnect();
  }, [sidebarElement]);

  return { isShowSidebar };
}
