import type { FormEventHandler, ReactNode } from 'react';
import { appConfig } from '~/foundation/config/appConfig';
import { AuthBackButton } from './AuthBackButton';
import { AuthLogo } from './AuthLogo';
import styles from './AuthStep.module.css';

interface AuthStepProps {
  title: string;
  description?: ReactNode;
  /** The first steps say less on narrow screens. */
  isDescriptionWideOnly?: boolean;
  isLogoLink?: boolean;
  /** Without it the step has no way back. */
  onBack?: () => void;
  isBackDisabled?: boolean;
  onSubmit: FormEventHandler;
  children: ReactNode;
}

/** One step of signing in or up: a form under the brand mark and a heading. */
export function AuthStep({
  title,
  description,
  isDescriptionWideOnly,
  isLogoLink = true,
  onBack,
  isBackDisabled,
  onSubmit,
  children,
}: AuthStepProps) {
  return (
    <form className={styles.step} onSubmit={onSubmit} noValidate>
      <header className={styles.heading}>
        {onBack && <AuthBackButton onClick={onBack} isDisabled={isBackDisabled} />}
        {isLogoLink ? (
          <a className={styles.logoLink} href={appConfig.SITE_URL || '/'}>
            <AuthLogo />
          </a>
        ) : (
          <AuthLogo />
        )}
        <h1 className={styles.title}>{title}</h1>
        {description && (
          <p className={styles.description} data-wide-only={isDescriptionWideOnly || undefined}>
            {description}
          </p>
        )}
      </header>
      {children}
    </form>
  );
}
