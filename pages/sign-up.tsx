import { SignUpPage } from '~/account/auth/SignUpPage';

export default SignUpPage;
