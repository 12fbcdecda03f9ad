import { appConfig } from '~/foundation/config/appConfig';

/** The mark of the Faster Payments System, after the text that names it, on whichever side that ends. */
export const SbpLogo = () => (
  <img src={appConfig.SBP_LOGO_URL} alt="sbp" width={20} height={20} style={{ marginInline: 8 }} />
);
