import { useEffect, useEffectEvent, useState } from 'react';
import { MIN_SIDEBAR_WIDTH } from './columnWidth';
import { useLayout } from './layoutContext';

/**
 * Tells whether there is enough room beside the content column for a panel, such as the list of chats. The panel's
 * element stays in the layout while its content is hidden, so that its width can be measured. Calls `onResize` each
 * time the element's size changes.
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
