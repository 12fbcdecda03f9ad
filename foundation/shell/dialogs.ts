// Dialogs that a lower room opens and an upper one shows: the header asks for the price list without knowing it.
import { useEffect } from 'react';
import { create } from 'zustand';
import type { PeriodKey, PlanKey } from '~/foundation/api/types';

export interface DialogProps {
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

export type DialogName = keyof DialogProps;

interface DialogState {
  /** Dialogs that some mounted screen shows when asked. */
  answered: Partial<Record<DialogName, number>>;
  open: { [Name in DialogName]?: DialogProps[Name] };
}

export const dialogStore = create<DialogState>(() => ({ answered: {}, open: {} }));

export const canOpenDialog = (name: DialogName): boolean => Boolean(dialogStore.getState().answered[name]);

/** Opens nothing, and says so, while no screen answers for the dialog. */
export function openDialog<Name extends DialogName>(name: Name, props: DialogProps[Name] = {}): boolean {
  if (!canOpenDialog(name)) return false;
  dialogStore.setState(({ open }) => ({ open: { ...open, [name]: props } }));
  return true;
}

export const closeDialog = (name: DialogName): void =>
  dialogStore.setState(({ open }) => ({ open: { ...open, [name]: undefined } }));

export const useIsDialogOpen = (name: DialogName): boolean => dialogStore(({ open }) => open[name] !== undefined);

export const useCanOpenDialog = (name: DialogName): boolean => dialogStore(({ answered }) => Boolean(answered[name]));

/** For the screen that shows the dialog: from its mounting on, the dialog can be asked for. */
export function useDialog<Name extends DialogName>(name: Name) {
  const props = dialogStore(({ open }) => open[name]) as DialogProps[Name] | undefined;

  useEffect(() => {
    const count = (change: number) =>
      dialogStore.setState(({ answered }) => ({ answered: { ...answered, [name]: (answered[name] ?? 0) + change } }));
    count(1);
    return () => {
      count(-1);
      if (!canOpenDialog(name)) closeDialog(name);
    };
  }, [name]);

  return { isOpen: props !== undefined, props, close: () => closeDialog(name) };
}
