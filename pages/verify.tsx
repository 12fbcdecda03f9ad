/*
 * Serves the verification screen as a route's default export, unchanged.
 */
import { VerifyPage } from '~/account/auth/signUp/VerifyPage';

export default VerifyPage;
