/*
 * Serves the sign-up screen as a route's default export, unchanged.
 */
import { SignUpPage } from '~/account/auth/signUp/SignUpPage';

export default SignUpPage;
