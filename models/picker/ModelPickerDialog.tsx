/*
 * Puts the picker into a modal and stands between its choice and the caller's `onPick`. A choice
 * from `ModelPicker` arrives in `choose`, which either passes it to `settle` at once or keeps the
 * model in state and opens the warning. Confirming the warning leads to the same `settle`, and
 * dismissing it leaves the picker open with nothing picked.
 */
import { useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { ExpensiveModelWarningModal } from '../ExpensiveModelWarningModal';
import { findGroupedModel } from '../modelNames';
import { modelsStore } from '../modelsStore';
import { ModelPicker } from './ModelPicker';
import type { ModelPickerProps } from './pickerTypes';

/**
 * Reads the store at the moment of the choice, without subscribing to it. A model that isn't found
 * in the groups counts as not expensive.
 */
const isExpensive = (model: string) =>
  findGroupedModel(modelsStore.getState().textGroup, model)?.isNeedExpensiveAttention === true;

/**
 * The dialog that `ModelPickerModal` loads and shows. Asks the user to confirm the choice of an expensive chat model.
 */
export function ModelPickerDialog(props: ModelPickerProps) {
  const {
    isOpen,
    onClose,
    kind,
    isOffered,
    selected,
    onPick,
    several,
    added,
    title,
    hasPrices = true,
    warnsOfCost = true,
  } = props;
  const { t } = useLanguage();
  const [modelInQuestion, setModelInQuestion] = useState<string>();
  const [isAsking, setIsAsking] = useState(false);

  function settle(models: string[]) {
    // With `added`, the dialog stays open after a pick, so the user can go on choosing.
    if (!added) onClose();
    onPick(models);
  }

  function choose(models: string[]) {
    const [model = ''] = models;
    // With `several`, `selected` already contains a model that was just ticked, so the comparison
    // uses `resetTo`. For example, if `resetTo` is ['a'] and the user applies ['b'], this is a
    // switch, although `selected` is ['b'] too. Applying two or more models is never a switch, so
    // it brings no warning.
    const isSwitch = models.length === 1 && !(several?.resetTo ?? selected).includes(model);
    const needsConsent = kind === 'chat' && warnsOfCost && isSwitch && isExpensive(model);
    if (!needsConsent) return settle(models);
    setModelInQuestion(model);
    setIsAsking(true);
  }

  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      size="6xl"
      maxWidth="min(var(--modelPickerWidth), 100vw - 32px)"
      isSheet
      paddingBottom={0}
      title={title ?? t(several ? 'common:select_model' : 'common:selecting_chat_model')}
      body={
        <ModelPicker
          kind={kind}
          isOffered={isOffered}
          selected={selected}
          several={several}
          added={added}
          hasPrices={hasPrices}
          onChoose={choose}
        />
      }
    >
      <ExpensiveModelWarningModal
        isOpen={isAsking}
        model={modelInQuestion}
        onClose={() => setIsAsking(false)}
        onConfirm={(model) => settle([model])}
      />
    </AppModal>
  );
}
