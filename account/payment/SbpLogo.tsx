import { appConfig } from '~/foundation/config/appConfig';

/**
 * The logo of the Faster Payments System. It stands after the system's name: on the right of the name, or on the left
 * in right-to-left languages.
 */
export const SbpLogo = () => (
  <img src={appConfig.SBP_LOGO_URL} alt="sbp" width={20} height={20} style={{ marginInline: 8 }} />
);
