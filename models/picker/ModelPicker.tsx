import { Loader } from '@mantine/core';
import { useCallbackRef } from '@mantine/hooks';
import { useDeferredValue, useMemo, useState } from 'react';
import type { ModelInfo } from '~/foundation/api/types';
import { isMobileDevice, isMobileUserAgent } from '~/foundation/config/platformInfo';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import { SearchIcon } from '~/foundation/ui/icons/SearchIcon';
import { useBackOnline } from '~/foundation/ui/lateParts/missingParts';
import { NothingFound } from '~/foundation/ui/NothingFound';
import type { ModelKind } from '../modelIds';
import { reloadModels, useModels } from '../modelsStore';
import { ModelGrid } from './ModelGrid';
import styles from './ModelPicker.module.css';
import { PickerFilters } from './PickerFilters';
import { filterOfferedModels, modelsToShow, toggleModel } from './pickerRules';
import type { AddedModels, SeveralModels } from './pickerTypes';
import { usePickerView } from './pickerViews';

/** Lists with fewer models have no tabs. */
const MANY_MODELS = 10;
/** How many cards are rendered first. This number fills the largest screen. */
const FIRST_CARDS = 24;
const NO_MODELS = { actual: [], all: [] };

interface ModelPickerProps {
  kind: ModelKind;
  isOffered?: (model: ModelInfo) => boolean;
  selected: readonly string[];
  several?: SeveralModels;
  added?: AddedModels;
  hasPrices: boolean;
  onChoose: (models: string[]) => void;
}

/**
 * Lets the user choose one model with a click on its card. With `several`, the user can also select several models with
 * their checkboxes, and then press "Apply". While several models are selected, a click on a card does the same as a
 * click on its checkbox.
 */
export function ModelPicker(props: ModelPickerProps) {
  const { kind, isOffered, selected, several, added, hasPrices, onChoose } = props;
  const { t } = useLanguage();
  const { lists, hasFailed } = useModels();
  const [view, changeView] = usePickerView(kind);
  const [search, setSearch] = useState('');

  const toggle = useCallbackRef((model: string) => several?.onSelect(toggleModel(selected, model, several.max)));
  const press = useCallbackRef((model: string) => (selected.length > 1 ? toggle(model) : onChoose([model])));

  const list = useMemo(() => filterOfferedModels(lists?.[kind] ?? NO_MODELS, isOffered), [lists, kind, isOffered]);
  const isLong = list.all.length >= MANY_MODELS;
  const { selectedCompany, sortType } = view;
  // If there are no tabs, all models are shown, because the user couldn't switch to the tab "all".
  const activeTab = isLong ? view.activeTab : 'all';
  const found = useMemo(
    () => modelsToShow(list, { activeTab, selectedCompany, sortType }, search),
    [list, activeTab, selectedCompany, sortType, search],
  );
  // Renders the rest of a long list after the dialog has appeared. Typing in the search field doesn't wait for the list
  // either.
  const shown = useDeferredValue(found, found.slice(0, FIRST_CARDS));
  const count = several ? { count: selected.length, max: several.max } : added;

  return (
    <div className={styles.picker}>
      {several && <p className={styles.description}>{t('common:models_description', { countMax: several.max })}</p>}
      <div className={styles.tools}>
        <PickerFilters list={list} view={{ ...view, activeTab }} onChange={changeView} hasTabs={isLong}>
          <AppInput
            className={styles.search}
            maw={isMobileUserAgent() ? 240 : 200}
            size="md"
            type="search"
            placeholder={t('common:search')}
            aria-label={t('common:search')}
            leftSection={<SearchIcon size={18} />}
            // On phones, the keyboard would cover the models.
            data-autofocus={!isMobileDevice() || undefined}
            value={search}
            onChange={(event) => setSearch(event.currentTarget.value)}
          />
        </PickerFilters>
      </div>
      {!lists && (hasFailed ? <ListsFailed /> : <Loader className={styles.note} />)}
      {lists && shown.length === 0 && <NothingFound className={styles.note} />}
      <ModelGrid
        kind={kind}
        models={shown}
        query={[activeTab, selectedCompany, sortType, search].join()}
        selected={selected}
        max={several?.max}
        hasPrices={hasPrices}
        onPress={press}
        onToggle={toggle}
      />
      {count && (
        <div className={styles.bar}>
          <span className={styles.count} aria-live="polite">
            {count.count} / {count.max}
          </span>
          {several && selected.length > 1 && (
            <AppButton variant="default" onClick={() => several.onSelect(several.resetTo)}>
              {t('common:reset_all')}
            </AppButton>
          )}
          {several && <AppButton onClick={() => onChoose([...selected])}>{t('common:apply')}</AppButton>}
        </div>
      )}
    </div>
  );
}

function ListsFailed() {
  const { t } = useLanguage();
  // If loading fails again, this message appears again.
  const repeat = () => reloadModels().catch(() => {});
  useBackOnline(repeat);
  return (
    <div className={styles.note} role="alert">
      <p>{t('common:unknown_error_repeat')}</p>
      <AppButton onClick={repeat}>{t('common:repeat')}</AppButton>
    </div>
  );
}
