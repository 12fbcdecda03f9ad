/*
 * Draws one model as a list item with up to two buttons: a large face that presses the model and,
 * where several models may be selected, a checkbox that toggles it. A long press on the face takes
 * the same path as the checkbox. The card keeps no selection of its own: it reports the model's id
 * through the callbacks, and the new selection comes back as props. `ModelGrid` finds the face by
 * its `data-model` attribute when the arrow keys move the focus.
 */
import { memo } from 'react';
import type { ModelInfo, PlanKey } from '~/foundation/api/types';
import { useLanguage } from '~/foundation/shell/language';
import { CheckboxCheckedIcon } from '~/foundation/ui/icons/CheckboxCheckedIcon';
import { CheckboxEmptyIcon } from '~/foundation/ui/icons/CheckboxEmptyIcon';
import { getPlanDisplayName } from '~/plans/plans';
import { ModelIcon } from '../ModelIcon';
import type { ModelKind } from '../modelIds';
import styles from './ModelCard.module.css';
import { RatingMarks } from './RatingMarks';
import { useLongPress } from './useLongPress';

interface ModelCardProps {
  info: ModelInfo;
  kind: ModelKind;
  isSelected: boolean;
  /** The maximum number of models is selected, and this model isn't one of them. */
  isDisabled: boolean;
  /** The Tab key reaches only one card. The arrow keys lead to the others. */
  isTabStop: boolean;
  hasCheckbox: boolean;
  hasPrices: boolean;
  /**
   * Undefined if prices are hidden or no plan needs to be named. The card then shows no plan
   * beside the title.
   */
  neededPlan?: PlanKey;
  /**
   * This function and `onToggle` must keep their identity between renders, or `memo` would render
   * each card again. `ModelPicker` gets both from `useCallbackRef` for that reason.
   */
  onPress: (model: string) => void;
  onToggle: (model: string) => void;
}

/** Shows one model in the picker. Memoised, because a list contains up to a hundred cards. */
export const ModelCard = memo(function ModelCard(props: ModelCardProps) {
  const { info, kind, isSelected, isDisabled, isTabStop, hasCheckbox, hasPrices, neededPlan, onPress, onToggle } =
    props;
  const { t } = useLanguage();
  const { model, title, developerCompany, isNew, isInternetAccess, intelligence } = info;
  // A model without prices gets an empty list, so the length check below leaves out the whole
  // price element.
  const price = info.price ?? [];
  // The face and the checkbox share this value. With -1 they are skipped by the Tab key, but can
  // still be focused from code, which `ModelGrid` needs for the arrow keys.
  const tabIndex = isTabStop ? 0 : -1;
  // The check matters for the long press, because the face still receives events while the card is
  // disabled. A selected card is never disabled by `ModelGrid`, so it can be deselected even at
  // the maximum.
  const toggle = () => !isDisabled && onToggle(model);
  // The hook runs on every render, as hooks must. Its handlers are attached only if there is a
  // checkbox.
  const longPress = useLongPress(toggle);

  // The face has `aria-disabled` instead of `disabled`, so that it can keep the focus at the
  // maximum. The browser therefore doesn't block clicks, and the click handler has to test
  // `isDisabled` itself.
  return (
    <li className={styles.card} data-selected={isSelected || undefined} data-disabled={isDisabled || undefined}>
      <button
        type="button"
        className={styles.face}
        data-model={model}
        data-test-id={`model_switcher_${model}`}
        aria-pressed={isSelected}
        aria-disabled={isDisabled || undefined}
        tabIndex={tabIndex}
        onClick={() => !isDisabled && onPress(model)}
        {...(hasCheckbox && longPress)}
      >
        <span className={styles.maker} data-beside-checkbox={hasCheckbox || undefined}>
          <ModelIcon model={model} maker={developerCompany} size={20} />
          <span className={styles.makerName}>{developerCompany}</span>
          {isNew && <span className={styles.badge}>new</span>}
          {isInternetAccess && <span className={styles.badge}>{t('common:web_search')}</span>}
        </span>
        <span className={styles.titleLine}>
          <span className={styles.title}>{title}</span>
          {neededPlan && <span className={styles.plan}>{getPlanDisplayName(neededPlan, true)}</span>}
        </span>
        <span className={styles.facts}>
          <RatingMarks kind={kind} intelligence={intelligence} />
          {hasPrices && price.length > 0 && (
            <span className={styles.prices} data-by-duration={price.some(({ duration }) => duration) || undefined}>
              {price.map(({ count, duration }) => (
                <span key={duration ?? count}>
                  {duration && <span className={styles.duration}>{duration}</span>}
                  {count}
                </span>
              ))}
            </span>
          )}
        </span>
      </button>
      {hasCheckbox && !isDisabled && (
        // biome-ignore lint/a11y/useSemanticElements: this checkbox is a button, because it shows one of our icons.
        <button
          type="button"
          role="checkbox"
          className={styles.checkbox}
          aria-checked={isSelected}
          aria-label={title}
          tabIndex={tabIndex}
          onClick={toggle}
        >
          {isSelected ? <CheckboxCheckedIcon size={20} /> : <CheckboxEmptyIcon size={20} />}
        </button>
      )}
    </li>
  );
});
