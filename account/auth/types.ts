// The values of the sign-in and sign-up forms.
export interface SignInValues {
  email: string;
  password: string;
}

/** `StoredSignUp` extends this type, so `email` and `isAdvertisingAccepted` must keep their names. */
export interface NewAccount {
  email: string;
  password: string;
  isAdvertisingAccepted: boolean;
}

export interface SignUpValues extends NewAccount {
  passwordRepeat: string;
  isPolicyAccepted: boolean;
}

export interface CodeValues {
  code: string;
}
