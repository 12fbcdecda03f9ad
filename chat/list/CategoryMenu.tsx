// The menu that limits the chat list to one subject.
import { Fragment } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { PopupMenu, PopupMenuDivider, PopupMenuItem, usePopupMenu } from '~/foundation/ui/controls/PopupMenu';
import { TooltipIconButton } from '~/foundation/ui/controls/TooltipIconButton';
import { useIsNarrow } from '~/foundation/ui/screen';
import { Spinner } from '~/messages/Spinner';
import { ALL_CATEGORIES, type ChatCategory, chatCategories } from '../chatIds';
import { chatStore } from '../chatStore';
import { CategoryIcon } from './CategoryIcon';
import { ListIcon } from './listIcons';
import { chooseCategory } from './loadChats';
import { useShownCategory } from './shownChats';

/**
 * The order here is the order in the menu, with a divider between groups. The type rejects unknown
 * names but doesn't notice a missing one; `others` takes care of that.
 */
const namedGroups: ChatCategory[][] = [
  ['all'],
  ['common', 'education', 'science', 'tech', 'coding'],
  ['food', 'sport', 'health', 'psychology'],
  ['music', 'art', 'humor', 'game', 'travel'],
  ['script', 'business', 'foreign_languages'],
];
/**
 * Subjects that no group above names still appear, together at the end of the menu. A subject
 * listed above is left out here, so it isn't shown twice.
 */
const others = chatCategories.filter((category) => !namedGroups.flat().includes(category));
/**
 * While every subject is named above, `others` is empty. Dropping it avoids a divider with nothing
 * below it and a group whose key, `group[0]`, would be undefined.
 */
const groups = [...namedGroups, others].filter((group) => group.length > 0);

/** How long the mouse rests on an icon above the chat list before the icon's tooltip opens. */
export const TOOLTIP_DELAY_MS = 750;

/** Shows the button and the menu that limit the chat list to one subject. */
export function CategoryMenu() {
  const { t } = useLanguage();
  const isLoading = chatStore(({ loadingCategory }) => loadingCategory !== undefined);
  const chosen = useShownCategory();
  const menu = usePopupMenu();
  const isNarrow = useIsNarrow();
  // `ALL_CATEGORIES` stands for no limit: the button then shows the funnel and isn't pressed. With
  // 'music' chosen it is pressed and shows that subject's icon, and while a subject is loading the
  // spinner replaces either.
  const isFiltered = chosen !== ALL_CATEGORIES;

  return (
    <>
      <TooltipIconButton
        size={28}
        label={t('common:filter_by_categories')}
        openDelay={TOOLTIP_DELAY_MS}
        aria-pressed={isFiltered}
        data-test-id="button_chat_filter_category"
        {...menu.trigger}
      >
        {isLoading ? <Spinner /> : isFiltered ? <CategoryIcon category={chosen} size="18px" /> : <Funnel />}
      </TooltipIconButton>
      {menu.anchor && (
        <PopupMenu
          label={t('common:filter_by_categories')}
          anchor={menu.anchor}
          width={238}
          maxHeight={isNarrow ? '80vh' : '74vh'}
          onClose={menu.close}
        >
          {groups.map((group, place) => (
            <Fragment key={group[0]}>
              {place > 0 && <PopupMenuDivider />}
              {group.map((category) => (
                <PopupMenuItem
                  key={category}
                  icon={<CategoryIcon category={category} size="20px" />}
                  isChosen={category === chosen}
                  onClick={() => chooseCategory(category)}
                >
                  {t(`common:category_${category}`)}
                </PopupMenuItem>
              ))}
            </Fragment>
          ))}
        </PopupMenu>
      )}
    </>
  );
}

/**
 * May stand below `CategoryMenu`, which reads it only when rendering, after the whole module has
 * run. The groups above are computed while the module loads, so their order matters.
 */
const Funnel = () => <ListIcon name="funnel" size="18px" />;
