import { Loader } from '@mantine/core';
import { useCallbackRef } from '@mantine/hooks';
import { useDeferredValue, useMemo, useState } from 'react';
import type { ModelInfo } from '~/foundation/api/types';
import { isMobileUserAgent } from '~/foundation/config/platformInfo';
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
import { usePickerView } from './pickerViews';

/** With fewer models than this, one list is enough. */
const MANY_MODELS = 10;
/** They fill the largest window. */
const FIRST_CARDS = 24;
const NO_MODELS = { actual: [], all: [] };

interface ModelPickerProps {
  kind: ModelKind;
  isOffered?: (model: ModelInfo) => boolean;
  selected: readonly string[];
  maxModels: number;
  hasPrices: boolean;
  onChoose: (models: string[]) => void;
}

/** Begins with the models in use; several ticks count once they are applied. */
export function ModelPicker({ kind, isOffered, selected, maxModels, hasPrices, onChoose }: ModelPickerProps) {
  const { t } = useLanguage();
  const { lists, hasFailed } = useModels();
  const [view, changeView] = usePickerView(kind);
  const [search, setSearch] = useState('');
  const [chosen, setChosen] = useState<readonly string[]>(() => selected.filter(Boolean));

  const toggle = useCallbackRef((model: string) => setChosen(toggleModel(chosen, model, maxModels)));
  const press = useCallbackRef((model: string) => (chosen.length > 1 ? toggle(model) : onChoose([model])));

  const list = useMemo(() => filterOfferedModels(lists?.[kind] ?? NO_MODELS, isOffered), [lists, kind, isOffered]);
  const isLong = list.all.length >= MANY_MODELS;
  const { selectedCompany, sortType } = view;
  // Without tabs nobody could leave the short list.
  const activeTab = isLong ? view.activeTab : 'all';
  const found = useMemo(
    () => modelsToShow(list, { activeTab, selectedCompany, sortType }, search),
    [list, activeTab, selectedCompany, sortType, search],
  );
  // A long list waits for the dialog to stand, and for the next letter.
  const shown = useDeferredValue(found, found.slice(0, FIRST_CARDS));
  const hasSeveral = maxModels > 1;

  return (
    <div className={styles.picker} data-long={isLong || undefined}>
      {hasSeveral && <p className={styles.description}>{t('common:models_description', { countMax: maxModels })}</p>}
      <div className={styles.tools}>
        <AppInput
          className={styles.search}
          size="md"
          type="search"
          placeholder={t('common:search')}
          aria-label={t('common:search')}
          leftSection={<SearchIcon size={18} />}
          // A phone's keyboard would cover the models.
          data-autofocus={!isMobileUserAgent() || undefined}
          value={search}
          onChange={(event) => setSearch(event.currentTarget.value)}
        />
        <PickerFilters list={list} view={{ ...view, activeTab }} onChange={changeView} hasTabs={isLong} />
      </div>
      {!lists && (hasFailed ? <ListsFailed /> : <Loader className={styles.note} />)}
      {lists && shown.length === 0 && <NothingFound className={styles.note} />}
      <ModelGrid
        kind={kind}
        models={shown}
        query={[activeTab, selectedCompany, sortType, search].join()}
        chosen={chosen}
        maxModels={maxModels}
        hasPrices={hasPrices}
        onPress={press}
        onToggle={toggle}
      />
      {hasSeveral && (
        <div className={styles.bar}>
          <span className={styles.count}>
            {chosen.length} / {maxModels}
          </span>
          {chosen.length > 1 && (
            <AppButton variant="default" onClick={() => setChosen([])}>
              {t('common:reset_all')}
            </AppButton>
          )}
          <AppButton isDisabled={chosen.length === 0} onClick={() => onChoose([...chosen])}>
            {t('common:apply')}
          </AppButton>
        </div>
      )}
    </div>
  );
}

function ListsFailed() {
  const { t } = useLanguage();
  // A second failure shows here again.
  const repeat = () => reloadModels().catch(() => {});
  useBackOnline(repeat);
  return (
    <div className={styles.note} role="alert">
      <p>{t('common:unknown_error_repeat')}</p>
      <AppButton onClick={repeat}>{t('common:repeat')}</AppButton>
    </div>
  );
}
