// The list of saved prompts, with a search and a filter. The search and the unfolded cards are reset when the dialog
// closes.

import { Loader } from '@mantine/core';
import { useDebouncedValue } from '@mantine/hooks';
import { useState } from 'react';
import { SEARCH_MAX_LENGTH } from '~/foundation/config/appConstants';
import { isMobileDevice } from '~/foundation/config/platformInfo';
import { storageKeys } from '~/foundation/config/storageKeys';
import { useLocalStorageState } from '~/foundation/config/useLocalStorageState';
import { textKeyFromService } from '~/foundation/format/translate';
import { localStore } from '~/foundation/native/storage';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { LineIcon } from '~/foundation/ui/icons/LineIcon';
import { NothingFound } from '~/foundation/ui/NothingFound';
import { PickerSelect } from '~/models/picker/PickerSelect';
import { FoldIcon } from './FoldIcon';
import styles from './PromptBrowser.module.css';
import { PromptCard } from './PromptCard';
import { categoriesOf, filterAndSortPrompts } from './promptRules';
import { promptStore } from './promptStore';
import type { Prompt } from './types';

/**
 * The cards are filtered only after the search has stayed unchanged for this long, so typing a
 * word quickly filters them once and not at each letter.
 */
const SEARCH_PAUSE_MS = 300;

interface PromptBrowserProps {
  /**
   * The prompt assigned to the chat or folder, or null. Its card comes first, and the button that
   * takes the prompt off appears only if this isn't null.
   */
  currentId: number | null;
  /**
   * The largest number of cards to show. The parent keeps the count, and `onShowMore` asks it for
   * more.
   */
  visibleCount: number;
  onShowMore: () => void;
  /** Null removes the prompt from the chat or folder. */
  onPick: (prompt: Prompt | null) => void;
  onDelete: (id: number) => void;
  /**
   * Without it, the tile for a new prompt is missing, and an empty list shows `NothingFound`. With
   * it, a user who has no prompts sees just the tile.
   */
  onCreate?: () => void;
  canUnassignPrompt?: boolean;
}

/**
 * Shows the user's own prompts, and those that the service offers to everybody, as cards. The user can search, filter
 * and pick them, and delete their own.
 */
export function PromptBrowser(props: PromptBrowserProps) {
  const { currentId, visibleCount, onShowMore, onPick, onDelete, onCreate, canUnassignPrompt = true } = props;
  const { t } = useLanguage();
  const { prompts, isLoading } = promptStore();
  // Needs the whole list, not the filtered one, because it checks the stored category against the
  // categories that exist.
  const { category, chooseCategory } = useCategory(prompts);
  const [search, setSearch] = useState('');
  // The field shows `search` at once, while the cards follow this delayed value.
  const [settledSearch] = useDebouncedValue(search, SEARCH_PAUSE_MS);
  const { isUnfolded, isAnyUnfolded, toggle, toggleAll, followCategory } = useUnfoldedCards();
  // Sorting comes before the cut, so the current prompt and the user's own prompts are on the
  // first page. With 30 matches and a count of 23, 23 cards are shown, and the button for more
  // appears because both numbers are equal. With a count of 47, all 30 are shown, and the button
  // is gone.
  const cards = filterAndSortPrompts(prompts, { category, search: settledSearch, currentId }).slice(0, visibleCount);

  return (
    <div className={styles.browser}>
      <div className={styles.tools}>
        <AppInput
          type="search"
          // On phones, the keyboard would cover the prompts.
          data-autofocus={isMobileDevice() ? undefined : true}
          className={styles.search}
          placeholder={t('common:search')}
          aria-label={t('common:search')}
          maxLength={SEARCH_MAX_LENGTH}
          value={search}
          onChange={({ target }) => setSearch(target.value)}
        />
        {prompts.length > 0 && (
          <PickerSelect
            value={category}
            options={[
              { value: '', label: t('chat:all_categories') },
              ...categoriesOf(prompts).map((value) => ({ value, label: t(textKeyFromService(`chat:${value}`)) })),
            ]}
            onChange={(value) => {
              // A category chosen here can reset the unfolded cards, but a search doesn't touch
              // them. `followCategory` does nothing if the cards were unfolded one by one, so
              // those stay unfolded when the user returns to their category.
              chooseCategory(value);
              followCategory();
            }}
          />
        )}
        {canUnassignPrompt && currentId !== null && (
          <IconButton
            className={styles.tool}
            label={t('common:clear')}
            data-test-id="prompt_take_off"
            onClick={() => onPick(null)}
          >
            <LineIcon viewBox="0 0 24 24" stroke={1.5} size="20px" color="currentColor">
              <path d="M12 3.5a8.5 8.5 0 1 1 0 17 8.5 8.5 0 0 1 0-17M6 6l12 12" />
            </LineIcon>
          </IconButton>
        )}
        {prompts.length > 0 && (
          <IconButton
            className={styles.tool}
            label={t(isAnyUnfolded ? 'chat:collapse' : 'chat:expand')}
            onClick={toggleAll}
          >
            <FoldIcon isUnfolded={isAnyUnfolded} />
          </IconButton>
        )}
      </div>
      {isLoading ? (
        <div className={styles.waiting} role="status">
          <Loader size="md" color="var(--brand500)" />
          {t('common:loading')}
        </div>
      ) : (
        <>
          <ul className={styles.grid}>
            {onCreate && (
              <li>
                <button type="button" className={styles.create} data-test-id="prompt_new" onClick={onCreate}>
                  <span aria-hidden="true">+</span>
                  {t('chat:create_promt')}
                </button>
              </li>
            )}
            {cards.map((prompt) => (
              <PromptCard
                key={prompt.id}
                prompt={prompt}
                isCurrent={prompt.id === currentId}
                isUnfolded={isUnfolded(prompt.id)}
                onToggle={() => toggle(prompt.id)}
                onPick={onPick}
                onDelete={onDelete}
              />
            ))}
          </ul>
          {cards.length === 0 && (prompts.length > 0 || !onCreate) && (
            <NothingFound className={styles.nothing}>¯\_(ツ)_/¯</NothingFound>
          )}
          {cards.length === visibleCount && (
            <AppButton
              className={styles.more}
              variant="subtle"
              color="var(--textColorDefault)"
              fw={500}
              onMouseDown={(event) => event.preventDefault()}
              onClick={onShowMore}
            >
              {t('common:show_more')}
            </AppButton>
          )}
        </>
      )}
    </div>
  );
}

/**
 * Returns the chosen category, which is stored in the browser, and a function that changes it. If no prompt belongs to
 * this category any more, all categories are shown.
 */
function useCategory(prompts: readonly Prompt[]) {
  const [stored, setStored] = useLocalStorageState<string | undefined>(storageKeys.PROMPT_CATEGORY, undefined);
  // The stored category is checked at each render, but not overwritten if it doesn't match. While
  // the prompts haven't loaded yet, all categories count as chosen, and the stored one takes
  // effect as soon as a prompt of it arrives. If the user deletes the last prompt of the chosen
  // category, the list shows all the others instead of nothing.
  const category = stored && categoriesOf(prompts).includes(stored) ? stored : '';

  const chooseCategory = (value: string) => {
    // The picker's entry for all categories is kept as undefined, and its key is then removed from
    // the storage, too.
    setStored(value || undefined);
    if (!value) localStore.removeItem(storageKeys.PROMPT_CATEGORY);
  };
  return { category, chooseCategory };
}

/** Cards are folded or unfolded together. `exceptions` contains the cards in the other state. */
const ALL_FOLDED = { areAllUnfolded: false, exceptions: [] as readonly number[] };

/**
 * Stores one common state and the ids that differ from it, so folding or unfolding everything
 * needs no list of prompts. Cards that appear later, after a search or a click on the button for
 * more, take the common state. The ids stay valid when the cards are sorted or filtered
 * differently.
 */
function useUnfoldedCards() {
  const [{ areAllUnfolded, exceptions }, setCards] = useState(ALL_FOLDED);
  const isAnyUnfolded = areAllUnfolded || exceptions.length > 0;

  return {
    isAnyUnfolded,
    // An exception reverses the common state. If all are unfolded and `exceptions` is [7], card 7
    // gives true !== true and is folded, while card 8 gives false !== true and is unfolded.
    isUnfolded: (id: number) => exceptions.includes(id) !== areAllUnfolded,
    // Changes only the exceptions. From all folded, the first call with 7 gives [7], and the
    // second gives an empty list again.
    toggle: (id: number) =>
      setCards({
        areAllUnfolded,
        exceptions: exceptions.includes(id) ? exceptions.filter((other) => other !== id) : [...exceptions, id],
      }),
    // One unfolded card is enough for this to fold everything; only then does the next click
    // unfold all. The exceptions must be emptied as well, because an id left in the list would
    // mean the opposite once the common state changes.
    toggleAll: () => setCards({ areAllUnfolded: !isAnyUnfolded, exceptions: [] }),
    /**
     * Called when the category changes. If the user has unfolded all cards, the cards of the new category are all
     * unfolded, too.
     */
    followCategory: () => areAllUnfolded && setCards({ areAllUnfolded, exceptions: [] }),
  };
}
