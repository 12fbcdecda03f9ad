import { useLanguage } from '~/foundation/shell/language';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { MAX_CONCURRENT_GENERATIONS } from './imageApi';
import styles from './QuantityStepper.module.css';

interface QuantityStepperProps {
  quantity: number;
  onChange: (quantity: number) => void;
  /** Why the user can't change the quantity. */
  lockReason?: string;
  isDisabled?: boolean;
}

/** Lets the user choose how many pictures to order at once. */
export function QuantityStepper({ quantity, onChange, lockReason, isDisabled = false }: QuantityStepperProps) {
  const { t } = useLanguage();
  const label = t('common:quantity_generate_image');
  const isLocked = isDisabled || lockReason !== undefined;
  return (
    <TouchTooltip label={lockReason ?? label} opensByTap={lockReason !== undefined}>
      <fieldset
        className={styles.quantity}
        disabled={isLocked}
        // A click leaves the focus in the text field, so that Enter sends the text and doesn't press this button again.
        onMouseDown={(event) => event.preventDefault()}
      >
        <legend>{label}</legend>
        <button type="button" aria-label="−1" disabled={quantity <= 1} onClick={() => onChange(quantity - 1)}>
          −
        </button>
        <output data-test-id="image_quantity">{quantity}</output>
        <button
          type="button"
          aria-label="+1"
          disabled={quantity >= MAX_CONCURRENT_GENERATIONS}
          onClick={() => onChange(quantity + 1)}
        >
          +
        </button>
      </fieldset>
    </TouchTooltip>
  );
}
