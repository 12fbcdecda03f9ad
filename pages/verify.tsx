import { VerifyPage } from '~/account/auth/VerifyPage';

export default VerifyPage;
