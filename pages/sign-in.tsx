import { SignInPage } from '~/account/auth/SignInPage';

export default SignInPage;
