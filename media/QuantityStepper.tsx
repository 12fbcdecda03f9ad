import { useLanguage } from '~/foundation/shell/language';
import { MAX_CONCURRENT_GENERATIONS } from './imageApi';
import styles from './QuantityStepper.module.css';

interface QuantityStepperProps {
  quantity: number;
  onChange: (quantity: number) => void;
  /** Why it can't be changed. */
  lockReason?: string;
  isDisabled?: boolean;
}

/** How many pictures one request makes. */
export function QuantityStepper({ quantity, onChange, lockReason, isDisabled = false }: QuantityStepperProps) {
  const { t } = useLanguage();
  const label = t('common:quantity_generate_image');
  const isLocked = isDisabled || lockReason !== undefined;
  return (
    <fieldset
      className={styles.quantity}
      title={lockReason ?? label}
      disabled={isLocked}
      // A mouse leaves the focus with the words: Enter sends them, and orders no more pictures.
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
  );
}
