// Opens dialogs by name, so that a component can open a dialog that its folder must not import. For example, the header
// in `frame/` opens the price list of `account/`.
import { useEffect } from 'react';
import { create } from 'zustand';
import type { ExtraRequestsOffer, PeriodKey, PlanKey } from '~/foundation/api/types';

/**
 * The dialogs that `openDialog` can open, with their props. The names are stored with an unfinished payment (local
 * storage, `unfinished_payment`), so they must not change.
 */
export interface DialogPropsByName {
  /** The price list. With a `choice`, the dialog continues with the payment of that plan. */
  subscription: { isGift?: boolean; choice?: { plan: PlanKey; period: PeriodKey } };
  /** The packages of requests that the user can buy. Without an `offer`, the dialog loads them. */
  extraRequests: { offer?: ExtraRequestsOffer };
  assistantTokens: object;
  /** Redeems the code of a plan that somebody has given as a gift. */
  giftCode: object;
  /** Connects the account with the user's Telegram. */
  telegramLink: object;
  /**
   * `onRegister` runs each time the service has sent the visitor a code by e-mail. `onClose` runs when the visitor
   * closes the dialog.
   */
  signUp: { onRegister?: () => void; onClose?: () => void };
}

export type DialogName = keyof DialogPropsByName;

type OpenDialogs = { [Name in DialogName]?: DialogPropsByName[Name] };

/** The open dialogs, each with its props. */
export const dialogStore = create<OpenDialogs>(() => ({}));

/** Opens a dialog. If the component that shows the dialog isn't loaded yet, the dialog opens as soon as it is. */
export function openDialog<Name extends DialogName>(name: Name, props: DialogPropsByName[Name] = {}): void {
  dialogStore.setState({ [name]: props });
}

export const closeDialog = (name: DialogName): void => dialogStore.setState({ [name]: undefined });

export const useIsDialogOpen = (name: DialogName): boolean => dialogStore((open) => open[name] !== undefined);

/** Returns a dialog's state to the component that shows the dialog. Closes the dialog when that component unmounts. */
export function useDialog<Name extends DialogName>(name: Name) {
  const props = dialogStore((open) => open[name]) as DialogPropsByName[Name] | undefined;
  useEffect(() => () => closeDialog(name), [name]);
  return { isOpen: props !== undefined, props, close: () => closeDialog(name) };
}
