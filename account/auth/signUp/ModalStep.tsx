/*
 * Gives the steps of the sign-up dialog a common form element, with a heading above the step's own
 * fields. `noValidate` switches off the browser's own checks, so a submit reaches `onSubmit` even
 * with a malformed address, and the step's rules supply the messages.
 */
import type { FormEventHandler, ReactNode } from 'react';
import { AuthBackButton } from '../AuthBackButton';
import styles from './ModalStep.module.css';

interface ModalStepProps {
  title: ReactNode;
  description?: string;
  /** Without `onBack`, the step has no "Back" button. */
  onBack?: () => void;
  /**
   * Has an effect only together with `onBack`, because without it there is no button to disable.
   */
  isBackDisabled?: boolean;
  onSubmit: FormEventHandler;
  children: ReactNode;
}

/** One step of the sign-up dialog. */
export function ModalStep({ title, description, onBack, isBackDisabled, onSubmit, children }: ModalStepProps) {
  return (
    <form className={styles.step} onSubmit={onSubmit} noValidate>
      <header className={styles.heading}>
        {onBack && <AuthBackButton onClick={onBack} isDisabled={isBackDisabled} />}
        <h2 className={styles.title}>{title}</h2>
        {description && <p className={styles.description}>{description}</p>}
      </header>
      {children}
    </form>
  );
}
