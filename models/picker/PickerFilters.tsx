/*
 * Turns the picker's view settings into controls and reports each change as a partial view, which
 * the parent merges into its own state. Nothing is stored here, so a control shows a new value
 * only after the parent has passed it back in `view`. The active tab also decides which companies
 * the menu offers.
 */
import type { ReactNode } from 'react';
import type { ModelList } from '~/foundation/api/types';
import { useLanguage } from '~/foundation/shell/language';
import { SparkleIcon } from '~/foundation/ui/icons/SparkleIcon';
import { ModelIcon } from '../ModelIcon';
import styles from './ModelPicker.module.css';
import { type PickerOption, PickerSelect } from './PickerSelect';
import { companiesOf, type ModelSort, type PickerView } from './pickerRules';
import { SortIcon } from './SortIcon';

interface PickerFiltersProps {
  list: ModelList;
  view: PickerView;
  onChange: (change: Partial<PickerView>) => void;
  /**
   * If false, the list is short, and `ModelPicker` passes 'all' as the active tab, so the company
   * menu covers the whole list.
   */
  hasTabs: boolean;
  /** The search field, between the tabs and the menus. */
  children: ReactNode;
}

/**
 * The first item of each pair is the value of `activeTab`, the second is the key of its label. `as
 * const` keeps the values as literal types, which `onChange` needs.
 */
const TABS = [
  ['actual', 'common:current'],
  ['all', 'common:all_models'],
] as const;

/** The controls above the models of the picker: the tabs, and the menus for the company and the order. */
export function PickerFilters({ list, view, onChange, hasTabs, children }: PickerFiltersProps) {
  const { t } = useLanguage();
  const companies = companiesOf(view.activeTab === 'actual' ? list.actual : list.all);
  // A company chosen in one tab may have no models in the other. The menu then shows "all
  // companies", but the stored choice isn't changed, so it appears again when the user returns to
  // the first tab.
  const company = companies.includes(view.selectedCompany) ? view.selectedCompany : '';

  // Builds an option for an order that exists in both directions. The two options have the same
  // visible label, so sighted users tell them apart by the icon, and screen readers by the arrow
  // in `spokenLabel`. For example, 'price_desc' ends with 'desc' and gets ↓, while 'price_asc'
  // gets ↑.
  const directed = (value: ModelSort, label: string): PickerOption<ModelSort> => {
    const isDescending = value.endsWith('desc');
    return {
      value,
      label,
      icon: <SortIcon size={18} isDescending={isDescending} />,
      spokenLabel: `${label} ${isDescending ? '↓' : '↑'}`,
    };
  };

  return (
    <>
      {hasTabs && (
        <div className={styles.tabs}>
          {TABS.map(([tab, label]) => (
            <button
              key={tab}
              type="button"
              aria-pressed={view.activeTab === tab}
              onClick={() => onChange({ activeTab: tab })}
            >
              {t(label)}
            </button>
          ))}
        </div>
      )}
      {children}
      <PickerSelect
        value={company}
        icon={company ? <ModelIcon maker={company} size={20} /> : <SparkleIcon size={20} />}
        options={[
          { value: '', label: t('common:all_company'), icon: <SparkleIcon size={24} /> },
          ...companies.map((name) => ({ value: name, label: name, icon: <ModelIcon maker={name} size={24} /> })),
        ]}
        onChange={(selectedCompany) => onChange({ selectedCompany })}
      />
      <PickerSelect
        iconsAt="end"
        value={view.sortType}
        options={[
          { value: 'relevance', label: t('common:relevance') },
          { value: 'company_asc', label: t('common:sort_company_asc') },
          { value: 'company_desc', label: t('common:sort_company_desc') },
          directed('intelligence_desc', t('common:sort_intelligence')),
          directed('intelligence_asc', t('common:sort_intelligence')),
          directed('price_desc', t('common:sort_price')),
          directed('price_asc', t('common:sort_price')),
        ]}
        onChange={(sortType) => onChange({ sortType })}
      />
    </>
  );
}
