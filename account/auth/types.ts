// The types in this file describe what visitors enter to sign in and to sign up.
export interface SignInValues {
  email: string;
  password: string;
}

/**
 * What a visitor enters to sign up. The browser stores `email` and `isAdvertisingAccepted` as parts of `StoredSignUp`,
 * so these two fields must keep their names.
 */
export interface NewAccount {
  email: string;
  password: string;
  isAdvertisingAccepted: boolean;
}

/** What a visitor enters in the sign-up dialog. The sign-up page only asks for a `NewAccount`. */
export interface SignUpValues extends NewAccount {
  passwordRepeat: string;
  isPolicyAccepted: boolean;
}

/** The value of the form that asks for the code from the e-mail. */
export interface CodeValues {
  code: string;
}
