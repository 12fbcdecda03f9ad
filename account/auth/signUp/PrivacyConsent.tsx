import { appConfig } from '~/foundation/config/appConfig';
import { Markup } from '~/foundation/ui/Markup';
import links from '../links.module.css';

/** Shows a sentence about accepting the privacy policy, without a checkbox. */
export function PrivacyConsent() {
  return (
    <p className={links.consent}>
      <Markup
        of="sign_up:accept_privacy_policy_title"
        values={{ color: 'var(--textColorDefault)', href: appConfig.PRIVACY_POLICY_URL }}
      />
    </p>
  );
}
