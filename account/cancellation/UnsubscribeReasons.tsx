/*
 * Shows the cancellation reasons as radio buttons, plus a text field when "other" is chosen. The
 * choice and the comment live in `cancellation`, where the wizard reads them to enable its button.
 * Only the order of the reasons is kept here: it is drawn once when the component mounts, so the
 * options do not move while the user chooses or types.
 */
import { useState } from 'react';
import { shuffleArray } from '~/foundation/format/shuffle';
import { useLanguage } from '~/foundation/shell/language';
import { AutoResizeTextarea } from '~/foundation/ui/controls/AutoResizeTextarea';
import { useAutoFocus } from '~/foundation/ui/screen';
import {
  CANCELLATION_REASONS,
  type CancellationReason,
  MAX_COMMENT_LENGTH,
  MIN_COMMENT_LENGTH,
} from './cancellationSteps';
import styles from './UnsubscribeReasons.module.css';
import type { Cancellation } from './useCancellation';

/** Asks the user why they cancel their plan. */
export function UnsubscribeReasons({ cancellation }: { cancellation: Cancellation }) {
  const { t } = useLanguage();
  const { reason, comment, chooseReason, setComment } = cancellation;
  // The order is random, because users choose the first reason more often than the others. "Other" comes last.
  const [reasons] = useState<CancellationReason[]>(() => [...shuffleArray([...CANCELLATION_REASONS]), 'other']);

  // A disabled `fieldset` disables all the inputs inside it, so the radio buttons and the comment
  // need no check of their own.
  return (
    <fieldset
      className={styles.reasons}
      disabled={cancellation.isLocked}
      aria-label={t('profile:cancel_subscription_why')}
    >
      {reasons.map((value) => (
        <label key={value}>
          <input
            type="radio"
            name="unsubscribeReason"
            value={value}
            checked={value === reason}
            onChange={() => chooseReason(value)}
          />
          {t(`unsubscribe:${value}`)}
        </label>
      ))}
      {reason === 'other' && <CommentField comment={comment} onChange={setComment} />}
    </fieldset>
  );
}

/**
 * Exists only while "other" is chosen, so the focus hook starts afresh each time the field
 * appears.
 */
function CommentField({ comment, onChange }: { comment: string; onChange: (comment: string) => void }) {
  const { t } = useLanguage();
  const placeholder = t('profile:cancel_subscription_reason');
  // `minLength` alone stops nothing here, since browsers check it when a form is submitted. The
  // wizard's button relies on `isReasonGiven` instead.
  return (
    <AutoResizeTextarea
      ref={useAutoFocus('shown')}
      minLength={MIN_COMMENT_LENGTH}
      maxLength={MAX_COMMENT_LENGTH}
      placeholder={placeholder}
      aria-label={placeholder}
      value={comment}
      onChange={(event) => onChange(event.target.value)}
    />
  );
}
