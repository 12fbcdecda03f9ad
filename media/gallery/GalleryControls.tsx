// The gallery's filters: pictures or films, favourites, and a search.

import { type FormEvent, useState } from 'react';
import { SEARCH_MAX_LENGTH } from '~/foundation/config/appConstants';
import type { TextKey } from '~/foundation/format/translate';
import { useLanguage } from '~/foundation/shell/language';
import { PillToggleButton } from '~/foundation/ui/controls/PillToggleButton';
import { SearchIcon } from '~/foundation/ui/icons/SearchIcon';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { FavoriteButton } from './FavoriteButton';
import styles from './GalleryControls.module.css';
import { changeGalleryQuery, galleryStore, type MediaFilter } from './galleryStore';

/**
 * Counts characters as typed, spaces included. The search button and `search` use the same limit.
 */
const GALLERY_MIN_SEARCH_LENGTH = 3;

const FILTERS: [filter: MediaFilter, label: TextKey][] = [
  ['all', 'common:all'],
  ['image', 'common:image'],
  ['video', 'common:video'],
];

/** Shows the gallery's title, filters and search field. */
export function GalleryControls() {
  const { t } = useLanguage();
  const shownFilter = galleryStore(({ filter }) => filter);
  const hasOnlyFavorites = galleryStore((state) => state.hasOnlyFavorites);
  // The text in the field, which may differ from the store's `prompt`: typing alone starts no
  // search. The filter and favourite buttons pass this text along at whatever length it has, so
  // "ab" takes effect with them although it is too short for the search button.
  const [text, setText] = useState('');

  function type(next: string) {
    setText(next);
    // Emptying the field ends the search at once, because an empty text can't be submitted. The
    // check of the store's current prompt avoids a needless query when no search is active, for
    // example after typing and deleting a single letter.
    if (next === '' && galleryStore.getState().prompt !== '') changeGalleryQuery({ prompt: '' });
  }

  function search(event: FormEvent) {
    // Keeps the browser from submitting the form itself, which would load the page anew.
    event.preventDefault();
    // One or two characters are ignored without a message. Three spaces pass this check but are
    // empty once trimmed, so they lead to the toast below. Other text goes to the store untrimmed.
    if (text.length < GALLERY_MIN_SEARCH_LENGTH) return;
    if (text.trim()) changeGalleryQuery({ prompt: text });
    else toasts.errorToast(t('image:warning_you_need_find'));
  }

  return (
    <header className={styles.controls}>
      <h1>{t('common:gallery')}</h1>
      <div className={styles.filters}>
        {FILTERS.map(([filter, label]) => (
          <PillToggleButton
            key={filter}
            variant={filter === shownFilter ? 'solid' : undefined}
            onClick={() => changeGalleryQuery({ filter, prompt: text })}
          >
            {t(label)}
          </PillToggleButton>
        ))}
        <FavoriteButton
          className={styles.favorites}
          isFavorite={hasOnlyFavorites}
          onClick={() => changeGalleryQuery({ hasOnlyFavorites: !hasOnlyFavorites, prompt: text })}
        />
      </div>
      <search>
        <form className={styles.search} onSubmit={search}>
          <input
            type="search"
            value={text}
            maxLength={SEARCH_MAX_LENGTH}
            placeholder={t('common:search')}
            aria-label={t('common:search')}
            onChange={({ currentTarget }) => type(currentTarget.value)}
          />
          <button type="submit" aria-label={t('common:search')} disabled={text.length < GALLERY_MIN_SEARCH_LENGTH}>
            <SearchIcon size="20px" color="currentColor" />
          </button>
        </form>
      </search>
    </header>
  );
}
