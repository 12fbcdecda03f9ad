// What the forms of sign-in and sign-up hold.
export interface SignInValues {
  email: string;
  password: string;
}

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
