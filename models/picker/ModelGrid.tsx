import { useDidUpdate } from '@mantine/hooks';
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import type { ModelInfo } from '~/foundation/api/types';
import { userStore } from '~/foundation/shell/user';
import { planNeededFor } from '../modelDetails';
import type { ModelKind } from '../modelIds';
import { ModelCard } from './ModelCard';
import styles from './ModelPicker.module.css';
import { nextCardIndex } from './pickerRules';

interface ModelGridProps {
  kind: ModelKind;
  models: readonly ModelInfo[];
  /** The search text, the filters and the sort order, joined to one text. */
  query: string;
  selected: readonly string[];
  /** How many models the user can select with check boxes. Without a number, there are no check boxes. */
  max?: number;
  hasPrices: boolean;
  onPress: (model: string) => void;
  onToggle: (model: string) => void;
}

/** Shows the models of the picker as a grid of cards. */
export function ModelGrid({ kind, models, query, selected, max, hasPrices, onPress, onToggle }: ModelGridProps) {
  const user = userStore((state) => state.user);
  const grid = useRef<HTMLUListElement>(null);
  const [lastFocused, setLastFocused] = useState('');
  const has = (id: string | undefined) => models.some(({ model }) => model === id);
  const tabStop = [lastFocused, selected[0]].find(has) ?? models[0]?.model;
  const isFull = max !== undefined && selected.length >= max;

  // A long list is rendered in two steps. As soon as the selected model is there, the grid scrolls to it, but only
  // once.
  const hasShownChosen = useRef(selected.length === 0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new part of the list may contain the selected model.
  useEffect(() => {
    if (hasShownChosen.current) return;
    const card = grid.current?.querySelector('[data-selected]');
    card?.scrollIntoView({ block: 'center' });
    hasShownChosen.current = Boolean(card);
  }, [models]);

  // After a new search or filter, the user wants to see the first results.
  useDidUpdate(() => {
    hasShownChosen.current = true;
    if (grid.current) grid.current.scrollTop = 0;
  }, [query]);

  function moveFocus(event: KeyboardEvent) {
    const cards = [...(grid.current?.querySelectorAll<HTMLElement>('[data-model]') ?? [])];
    const place = cards.findIndex((card) => card.parentElement?.contains(event.target as Node));
    const columns = getComputedStyle(event.currentTarget).gridTemplateColumns.split(' ').length;
    const next = nextCardIndex(event.key, place, cards.length, columns);
    if (next === undefined) return;
    event.preventDefault();
    cards[next]?.focus();
    setLastFocused(models[next]?.model ?? '');
  }

  return (
    <ul ref={grid} className={styles.grid} onKeyDown={moveFocus}>
      {models.map((info) => {
        const isSelected = selected.includes(info.model);
        return (
          <ModelCard
            key={info.model}
            info={info}
            kind={kind}
            isSelected={isSelected}
            isDisabled={isFull && !isSelected}
            isTabStop={info.model === tabStop}
            hasCheckbox={max !== undefined}
            hasPrices={hasPrices}
            neededPlan={hasPrices ? planNeededFor(info, user) : undefined}
            onPress={onPress}
            onToggle={onToggle}
          />
        );
      })}
    </ul>
  );
}
