import type { FormEventHandler, ReactNode } from 'react';
import { appConfig } from '~/foundation/config/appConfig';
import { useUtmParams } from '~/foundation/shell/analytics/utmParams';
import { useCloseOnBack } from '~/foundation/shell/dialogHistory';
import { AuthBackButton } from './AuthBackButton';
import { AuthLogo } from './AuthLogo';
import styles from './AuthStep.module.css';

interface AuthStepProps {
  title: string;
  description?: ReactNode;
  /** Hides the description on narrow screens. */
  isDescriptionWideOnly?: boolean;
  isLogoLink?: boolean;
  /** Without `onBack`, the step has no "Back" button. */
  onBack?: () => void;
  isBackDisabled?: boolean;
  onSubmit: FormEventHandler;
  children: ReactNode;
}

/**
 * One step of the sign-in or sign-up page: the logo, a heading and a form. The browser's Back button does the same as the
 * "Back" button.
 */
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
  const { utmQuery } = useUtmParams();
  useCloseOnBack(onBack !== undefined, () => !isBackDisabled && onBack?.());
  return (
    <form className={styles.step} onSubmit={onSubmit} noValidate>
      <header className={styles.heading}>
        {onBack && <AuthBackButton onClick={onBack} isDisabled={isBackDisabled} />}
        {isLogoLink ? (
          <a className={styles.logoLink} href={`${appConfig.SITE_URL}/${utmQuery}`}>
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
