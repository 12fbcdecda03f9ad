// Dialogs that a lower room opens and an upper one shows: the header asks for the price list without knowing it.
import { useEffect } from 'react';
import { create } from 'zustand';
import type { PeriodKey, PlanKey } from '~/foundation/api/types';

export interface DialogPropsByName {
  /** The price list. With a `choice` it goes on to the payment of that plan. */
  subscription: { isGift?: boolean; choice?: { plan: PlanKey; period: PeriodKey } };
  /** Packages of requests. */
  extraRequests: object;
  assistantTokens: object;
  /** Takes the code of a plan that somebody gave as a gift. */
  giftCode: object;
  /** Connects the account with the user's Telegram. */
  telegramLink: object;
  /** `onRegister` runs each time a code has been sent, `onClose` when the visitor turns the offer down. */
  signUp: { onRegister?: () => void; onClose?: () => void };
}

export type DialogName = keyof DialogPropsByName;

type OpenDialogs = { [Name in DialogName]?: DialogPropsByName[Name] };

/** The dialogs that are asked for, each with its props. */
export const dialogStore = create<OpenDialogs>(() => ({}));

/** A dialog that isn't on the page yet, because the page is still loading, opens as soon as it is. */
export function openDialog<Name extends DialogName>(name: Name, props: DialogPropsByName[Name] = {}): void {
  dialogStore.setState({ [name]: props });
}

export const closeDialog = (name: DialogName): void => dialogStore.setState({ [name]: undefined });

export const useIsDialogOpen = (name: DialogName): boolean => dialogStore((open) => open[name] !== undefined);

/** For the screen that shows the dialog. */
export function useDialog<Name extends DialogName>(name: Name) {
  const props = dialogStore((open) => open[name]) as DialogPropsByName[Name] | undefined;
  useEffect(() => () => closeDialog(name), [name]);
  return { isOpen: props !== undefined, props, close: () => closeDialog(name) };
}
