/*
 * Feeds the news panel from the contexts of the page. The items, the open state and the seen count
 * come from the layout, the right to hide the news from the user's subscription, and the room
 * beside the content from the sidebar's visibility.
 */
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { useCanvas } from '~/foundation/shell/canvas';
import type { OpenStateProps } from '~/foundation/shell/DialogHost';
import { useUserContext } from '~/foundation/shell/user';
import { useLayout } from '~/frame/layout/layoutContext';
import { useSidebarVisibility } from '~/frame/layout/useSidebarVisibility';
import { NewsPanel } from './NewsPanel';

/** Shows the news, as the last element of a page, so that keyboard users reach the news last. */
export default function PageNews({ isVisibleNewsSidebar }: OpenStateProps & { isVisibleNewsSidebar: boolean }) {
  const { user } = useUserContext();
  const { isNewVariant } = useUrlVariant();
  const { isCanvasOpen } = useCanvas();
  const { isShowSidebar } = useSidebarVisibility();
  const layout = useLayout();
  // Must stay below the hooks, which have to run in each render. Without the panel, its effects
  // don't run either, so no news is counted as seen while the canvas is open.
  if (isCanvasOpen) return null;
  // A `bgColor` of `undefined` selects the panel's default colour.
  return (
    <NewsPanel
      {...layout.openNews}
      isShowNewsForSmallScreen={isShowSidebar}
      isSidebarVisible={isVisibleNewsSidebar}
      possibilityOfHideNews={Boolean(user?.subscription)}
      newsItem={layout.newsItem}
      setNewsQuantity={layout.setNewsQuantity}
      isLoading={layout.isLoadingNews}
      bgColor={isNewVariant ? 'var(--bgChatV2)' : undefined}
    />
  );
}
