/*
 * Serves the sign-in screen as a route's default export, unchanged.
 */
import { SignInPage } from '~/account/auth/signIn/SignInPage';

export default SignInPage;
