/*
 * Draws the bar above the chat list in one of two modes, which the shared list state chooses.
 * Normally it has the filter buttons, and a button that starts selecting if the caller allows it.
 * While the user selects, a second bar replaces it, with buttons to delete the checked chats, to
 * toggle all of them and to cancel. The buttons change shared state or call list actions, so the
 * bar keeps no state of its own.
 */
import type { ReactNode, Ref } from 'react';
import { appConfig } from '~/foundation/config/appConfig';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { useFocusFallback } from '~/foundation/ui/controls/restoreFocus';
import { TooltipIconButton } from '~/foundation/ui/controls/TooltipIconButton';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import type { ChatFilter } from '../types';
import { CategoryMenu, TOOLTIP_DELAY_MS } from './CategoryMenu';
import styles from './FilterBar.module.css';
import { deleteChecked } from './listActions';
import { listState, startSelecting, stopSelecting, toggleAllChecked } from './listActivity';
import { ListIcon } from './listIcons';
import { chooseFilter } from './loadChats';

interface FilterBarProps {
  filter: ChatFilter;
  /** Returns the keys of the chats that "select all" selects. */
  selectableKeys: () => string[];
  /**
   * Controls only the button that begins selecting. If this becomes false during a selection, the
   * select bar stays until the user cancels or the state changes elsewhere.
   */
  canSelect: boolean;
}

/** Shows the buttons that filter the chat list, or those for selected chats while the user is selecting. */
export function FilterBar({ filter, selectableKeys, canSelect }: FilterBarProps) {
  const { t } = useLanguage();
  const isSelecting = listState((state) => state.isSelecting);
  // The button that begins selecting, or the one that ends it.
  const selectButton = useFocusFallback(isSelecting);
  // This return has to stay below the hooks, so that both modes call the same ones. Only one of
  // the two buttons exists at a time, so they can share the ref.
  if (isSelecting) return <SelectBar selectableKeys={selectableKeys} cancelButton={selectButton} />;

  // Builds one filter button, pressed while its value is the current filter. For example, 'site'
  // gets the test id `button_chat_filter_site`.
  const filterButton = (value: ChatFilter, label: string, icon?: ReactNode) => {
    const props = {
      'aria-pressed': filter === value,
      'data-test-id': `button_chat_filter_${value}`,
      onClick: () => chooseFilter(value),
    };
    // With an icon, the label moves into a tooltip. Without one, the label is the button's visible
    // text.
    if (icon) {
      return (
        <TooltipIconButton size={28} label={label} openDelay={TOOLTIP_DELAY_MS} {...props}>
          {icon}
        </TooltipIconButton>
      );
    }
    return (
      <button type="button" className={styles.named} {...props}>
        {label}
      </button>
    );
  };

  return (
    <div className={styles.bar}>
      {filterButton('all', t('common:all'))}
      {filterButton('site', t('common:site'))}
      {filterButton(
        'extension',
        t('chat:extension_browser'),
        <img src="/chrome.svg" alt="logo" width={26} height={26} />,
      )}
      {!appConfig.IS_INTERNATIONAL &&
        filterButton('assistant', t('chat:assistant_chats'), <ListIcon name="robot" size="18px" />)}
      <span className={styles.space} />
      {canSelect && (
        <IconButton
          ref={selectButton}
          size={28}
          label={t('chat:choose_all')}
          data-test-id="button_chat_filter_select"
          onClick={startSelecting}
        >
          <ListIcon name="select" size="18px" />
        </IconButton>
      )}
      {filter === 'all' && <CategoryMenu />}
    </div>
  );
}

interface SelectBarProps extends Pick<FilterBarProps, 'selectableKeys'> {
  cancelButton: Ref<HTMLButtonElement>;
}

/**
 * Calls `selectableKeys` on the click and not while drawing, so the list of keys is built only
 * when it's needed.
 */
function SelectBar({ selectableKeys, cancelButton }: SelectBarProps) {
  const { t } = useLanguage();
  // At 0 the delete button is left out. At 3 it shows the number, and its accessible label adds ":
  // 3" to the word for deleting.
  const checkedCount = listState(({ checkedKeys }) => checkedKeys.length);

  return (
    <div className={styles.bar}>
      <span className={styles.space} />
      {checkedCount > 0 && (
        <button
          type="button"
          className={styles.delete}
          aria-label={`${t('common:delete')}: ${checkedCount}`}
          data-test-id="button_chat_filter_delete"
          onClick={deleteChecked}
        >
          <ListIcon name="trash" size="18px" />
          {checkedCount}
        </button>
      )}
      <button
        type="button"
        className={styles.named}
        data-switch
        data-test-id="button_chat_filter_allDelete"
        onClick={() => toggleAllChecked(selectableKeys())}
      >
        {t('chat:choose_all')}
      </button>
      <IconButton
        ref={cancelButton}
        size={28}
        label={t('chat:cancel')}
        data-test-id="button_chat_filter_cancel"
        onClick={stopSelecting}
      >
        <CloseIcon size="18px" color="currentColor" />
      </IconButton>
    </div>
  );
}
