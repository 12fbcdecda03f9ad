import { appConfig } from '~/foundation/config/appConfig';

/** The logo of the Faster Payments System. It stands after the system's name, also in right-to-left languages. */
export const SbpLogo = () => (
  <img src={appConfig.SBP_LOGO_URL} alt="sbp" width={20} height={20} style={{ marginInline: 8 }} />
);
